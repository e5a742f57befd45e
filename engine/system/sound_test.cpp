#include "engine/system/sound.h"

#include <SDL_events.h>
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <numbers>

#include "engine/system/test_folder.h"
#include "engine/system/test_loop.h"

namespace qn {
namespace {

/// A steady tone as a WAV file: 44100 samples a second, one speaker. The device plays 1024 samples at a time, which are
/// whole waves: two tones never cancel each other out, whenever they begin.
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
  for (std::uint32_t i = 0; i < samples; ++i)
    number(static_cast<std::uint16_t>(std::lround(16000 * std::sin(i * 20 * std::numbers::pi / 1024))), 2);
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
    turnUntil([] { return false; }, ms);
  }
  /// The loudest sample written since the file had this length, 0 to 32767.
  int loudnessSince(std::size_t length) const {
    const std::string all = readWhole(heard()).value_or("");
    int loudest = 0;
    for (std::size_t i = length / 2 * 2; i + 1 < all.size(); i += 2) {
      std::int16_t sample;
      std::memcpy(&sample, &all[i], 2);
      loudest = std::max(loudest, std::abs(int{sample}));
    }
    return loudest;
  }
  std::size_t length() const { return readWhole(heard()).value_or("").size(); }
  /// Waits until what is heard is as loud as this.
  bool becomes(int least, int most) {
    return turnUntil([&] {
      constexpr std::size_t kMoment = 8192;  // 46 ms
      const std::size_t now = length();
      const int loudness = now < kMoment ? -1 : loudnessSince(now - kMoment);
      return loudness >= least && loudness <= most;
    });
  }
  bool staysSilent() {
    const std::size_t before = length();
    pass(200);
    return loudnessSince(before) == 0;
  }
  void useEverything() {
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

  static constexpr int kFull = 15'500, kFullest = 16'500;
  Ref<Sound> sound;
};

TEST_F(SoundTest, EffectsAreHeardAtTheirVolume) {
  SoundChannel* bot = sound->channel(SoundKind::Bot);
  const std::int64_t start = freshMillis();
  bot->play("sounds/long");
  EXPECT_LT(freshMillis() - start, 100);  // the device opens beside the program
  EXPECT_TRUE(becomes(kFull, kFullest));
  EXPECT_NEAR(sound->level(), 0.49, 0.03);
  ASSERT_EQ(bot->playing().size(), 1u);
  EXPECT_EQ(bot->playing()[0].file, "/sounds/long.wav");
  bot->setGain(0.5);
  EXPECT_TRUE(becomes(7'700, 8'300));
  bot->stop();
  EXPECT_TRUE(becomes(0, 0));

  bot->setEnabled(false);
  sound->setEnabled(false);
  sound->setEnabled(true);
  bot->play("sounds/long");
  EXPECT_TRUE(staysSilent());
  sound->channel(SoundKind::Event)->queue("sounds/short");
  EXPECT_TRUE(becomes(kFull, kFullest));
  EXPECT_TRUE(becomes(0, 0));
  sound->playNumbered(2774);
  EXPECT_TRUE(becomes(kFull, kFullest));
  EXPECT_TRUE(becomes(0, 0));
}

TEST_F(SoundTest, MusicGoesOn) {
  SoundChannel* music = sound->channel(SoundKind::Music);
  music->queue("sounds/short");
  pass(600);
  EXPECT_TRUE(becomes(kFull, kFullest));  // it has begun again
  sound->setEnabled(false);
  EXPECT_TRUE(becomes(0, 0));
  sound->setEnabled(true);
  EXPECT_TRUE(becomes(kFull, kFullest));

  music->queue("sounds/missing");
  music->queue("sounds/broken");
  music->queue("sounds/long", 1);
  EXPECT_TRUE(becomes(500, 12'000));  // it fades in
  EXPECT_TRUE(becomes(kFull, kFullest));
  music->stop(0.5);
  music->queue("sounds/short");  // once the other has faded out
  EXPECT_TRUE(becomes(500, 12'000));
  EXPECT_TRUE(becomes(kFull, kFullest));
  music->stop();
  EXPECT_TRUE(becomes(0, 0));
  EXPECT_TRUE(staysSilent());
}

TEST_F(SoundTest, ChangesItsDevice) {
  SoundChannel* music = sound->channel(SoundKind::Music);
  sound->channel(SoundKind::Bot)->play("sounds/long");
  music->queue("sounds/long");
  EXPECT_TRUE(becomes(kFullest, 32'767));  // both together
  sound->useDevice("unplugged");           // the system's choice takes its place
  EXPECT_TRUE(becomes(kFull, kFullest));   // of the music alone

  // The device is lost while it plays.
  std::remove(heard().c_str());
  SDL_Event lost{SDL_AUDIODEVICEREMOVED};
  lost.adevice.which = 2;
  SDL_PushEvent(&lost);
  EXPECT_TRUE(becomes(kFull, kFullest));
}

TEST_F(SoundTest, NoDeviceDoesNoHarm) {
  ::setenv("SDL_DISKAUDIOFILE", "/nowhere/heard.raw", 1);
  useEverything();
}

TEST_F(SoundTest, NoMixerDoesNoHarm) {
  files.write("/libSDL2_mixer-2.0.so.0", "");  // the child process finds this one first
  ::setenv("LD_LIBRARY_PATH", files.writeFolder().c_str(), 1);
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(
      {
        useEverything();
        sound->destroy();
        std::exit(0);
      },
      testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace qn
