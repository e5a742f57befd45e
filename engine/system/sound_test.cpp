#include "engine/system/sound.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/system/test_folder.h"

namespace qn {
namespace {

/// A steady tone as a WAV file: 44100 samples a second, one speaker.
std::string tone(double seconds) {
  const auto samples = static_cast<std::uint32_t>(44100 * seconds);
  std::string wav;
  const auto number = [&](std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) wav += static_cast<char>(value >> (8 * i));
  };
  wav += "RIFF";
  number(36 + samples * 2, 4);
  wav += "WAVEfmt ";
  number(16, 4);
  number(1, 2);
  number(1, 2);
  number(44100, 4);
  number(88200, 4);
  number(2, 2);
  number(16, 2);
  wav += "data";
  number(samples * 2, 4);
  for (std::uint32_t i = 0; i < samples; ++i) number(static_cast<std::uint16_t>(std::lround(16000 * std::sin(i * 0.06))), 2);
  return wav;
}

/// Plays into a file, which is what would be heard.
class SoundTest : public WithFiles {
 protected:
  SoundTest() {
    ::setenv("SDL_AUDIODRIVER", "disk", 1);
    ::setenv("SDL_DISKAUDIOFILE", heard().c_str(), 1);
    files.write("/sounds/short.wav", tone(0.2));
    files.write("/sounds/long.wav", tone(30));
    files.write("/sounds/broken.ogg", "OggS no music");
    files.write("/sounds/2774.wav", tone(0.2));
    sound = make<Sound>();
  }
  std::string heard() const { return files.writeFolder() + "heard.raw"; }

  void pass(std::int64_t ms) {
    for (const std::int64_t end = freshMillis() + ms; freshMillis() < end;) EventLoop::the().turn(10);
  }
  /// The loudest sample of what is written in this time, 0 to 32767.
  int loudnessDuring(std::int64_t ms) {
    const std::size_t before = readWhole(heard()).value_or("").size();
    pass(ms);
    const std::string all = readWhole(heard()).value_or("");
    int loudest = 0;
    for (std::size_t i = before / 2 * 2; i + 1 < all.size(); i += 2) {
      std::int16_t sample;
      std::memcpy(&sample, &all[i], 2);
      loudest = std::max(loudest, std::abs(int{sample}));
    }
    return loudest;
  }

  Ref<Sound> sound;
};

TEST_F(SoundTest, EffectsAreHeardAtTheirVolume) {
  SoundChannel* bot = sound->channel(SoundKind::Bot);
  const std::int64_t start = freshMillis();
  bot->play("sounds/long");
  EXPECT_LT(freshMillis() - start, 50);  // the device opens beside the program
  EXPECT_NEAR(loudnessDuring(500), 16000, 500);
  bot->setGain(0.5);
  pass(100);
  EXPECT_NEAR(loudnessDuring(200), 8000, 300);
  bot->stop();
  pass(100);
  EXPECT_EQ(loudnessDuring(200), 0);

  bot->setEnabled(false);
  sound->setEnabled(false);
  sound->setEnabled(true);
  bot->play("sounds/long");
  EXPECT_EQ(loudnessDuring(200), 0);
  sound->playNumbered(2774);
  EXPECT_GT(loudnessDuring(200), 15000);
}

TEST_F(SoundTest, MusicGoesOn) {
  SoundChannel* music = sound->channel(SoundKind::Music);
  music->queue("sounds/short");
  pass(600);
  EXPECT_GT(loudnessDuring(300), 15000);  // it has begun again
  sound->setEnabled(false);
  pass(100);
  EXPECT_EQ(loudnessDuring(200), 0);
  sound->setEnabled(true);
  EXPECT_GT(loudnessDuring(300), 15000);

  music->queue("sounds/missing");
  music->queue("sounds/broken");
  music->queue("sounds/long", 1);
  pass(400);
  const int soon = loudnessDuring(100);
  EXPECT_GT(soon, 500);
  EXPECT_LT(soon, 14000);  // it fades in
  pass(1000);
  EXPECT_GT(loudnessDuring(100), 15000);
  music->stop(0.4);
  music->queue("sounds/short");  // once the other has faded out
  pass(200);
  EXPECT_LT(loudnessDuring(100), 14000);
  pass(300);
  EXPECT_GT(loudnessDuring(300), 15000);
  music->stop();
  pass(100);
  EXPECT_EQ(loudnessDuring(200), 0);
}

TEST_F(SoundTest, ChangesItsDevice) {
  SoundChannel* music = sound->channel(SoundKind::Music);
  sound->channel(SoundKind::Bot)->play("sounds/long");
  music->queue("sounds/long");
  pass(300);
  sound->useDevice("unplugged");  // the system's choice takes its place
  pass(300);
  EXPECT_NEAR(loudnessDuring(200), 16000, 500);  // of the music alone
}

TEST_F(SoundTest, NoDeviceDoesNoHarm) {
  ::setenv("SDL_DISKAUDIOFILE", "/nowhere/heard.raw", 1);
  sound->loadAhead("sounds/short");
  for (SoundKind kind : {SoundKind::Music, SoundKind::Event, SoundKind::Secondary}) {
    SoundChannel* channel = sound->channel(kind);
    channel->setGain(0.5);
    channel->play("sounds/short", 1);
    channel->queue("sounds/short");
    pass(50);
    channel->setEnabled(false);
    channel->stop(1);
  }
  sound->useDevice("(auto-select)");
  sound->devices();
  pass(50);
}

}  // namespace
}  // namespace qn
