/*
 * Measures how long it takes from play until the music channel lists something as playing, for a
 * WAV file of 30 MB.
 */
#include "engine/system/sound.h"

#include <benchmark/benchmark.h>

#include "engine/base/foreign_time.h"
#include "engine/system/files.h"
#include "engine/system/temporary_folder.h"
#include "engine/system/test_loop.h"

namespace qn {
namespace {

/// A WAV file of silence.
std::string silence(std::uint32_t bytes) {
  std::string wav;
  // Little-endian, as WAV wants it: 44100 is 0xAC44 and becomes the bytes 44 AC 00 00.
  const auto number = [&](std::uint32_t value, int size) {
    for (int i = 0; i < size; ++i) wav += static_cast<char>(value >> (8 * i));
  };
  wav += "RIFF";
  // This size leaves out the first 8 of the 44 header bytes, hence 36.
  number(36 + bytes, 4);
  wav += "WAVEfmt ";
  number(16, 4);
  number(1, 2);
  number(2, 2);
  number(44'100, 4);
  // 44100 samples a second, 2 speakers, 2 bytes each.
  number(176'400, 4);
  number(4, 2);
  number(16, 2);
  wav += "data";
  number(bytes, 4);
  return wav + std::string(bytes, '\0');
}

/// The work of the event loop until the music plays; reading it is another thread's.
void begin30MegabytesOfMusic(benchmark::State& state) {
  const TemporaryFolder folder;
  Files::the().setWriteFolderAt(folder.place());
  Files::the().write("/music.wav", silence(30'000'000));
  const Ref<Sound> sound = make<Sound>();
  SoundChannel& music = *sound->channel(SoundKind::Music);
  for (auto _ : state) {
    const std::int64_t before = ForeignTime::ownMicros();
    music.play("/music");
    if (!turnUntil([&] { return !music.playing().empty(); })) state.SkipWithError("no music");
    state.SetIterationTime(static_cast<double>(ForeignTime::ownMicros() - before) / 1e6);
    // The next round waits for playing() to fill, so it must be empty again by then.
    music.stop();
  }
  sound->destroy();
  state.SetLabel("limit 8 ms");
}
BENCHMARK(begin30MegabytesOfMusic)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
