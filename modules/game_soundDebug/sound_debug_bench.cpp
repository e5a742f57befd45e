/*
 * Measures one refresh of the sound debug window, show() and the layout after it, with lists
 * longer than their widget pools.
 */
#include <benchmark/benchmark.h>

#include "modules/game_soundDebug/sound_debug.h"
#include "modules/testing.h"

namespace qn::game_soundDebug {
namespace {

void soundTickWithFullPools(benchmark::State& state) {
  ModuleGame game;
  game.loadAll();
  game.play(1525);
  SoundDebug& window = *loaded<SoundDebug>();
  window.toggle();
  SoundSnapshot snapshot = snapshotOf(Sound::the());
  // Twenty entries of each kind exceed even the longest list, the 18 source rows.
  for (std::uint16_t i = 0; i < 20; ++i) {
    const Position place{static_cast<std::uint16_t>(97 + i % 7), static_cast<std::uint16_t>(99 + i / 7), 7};
    snapshot.sources.push_back({"/sounds/1.wav", "protocol-main", SoundKind::Creature, "Creature", 0.5});
    snapshot.items.push_back({"/sounds/100.wav", 100, 0, 1, 2, place});
    snapshot.events.push_back({"/sounds/1.wav", 1, 2, 0.5, 0, i % 2 == 0, place});
  }
  for (auto _ : state) {
    // Ages advance by 80 ms and wrap at the burst's lifetime, so each pass has new fades and sizes
    // to draw.
    for (SoundSnapshot::Burst& event : snapshot.events) event.ageMs = (event.ageMs + 80) % SoundSnapshot::kBurstMillis;
    snapshot.masterActivity = 1 - snapshot.masterActivity;
    window.show(snapshot);
    root().updateLayout();
  }
  state.SetLabel("limit 0.5 ms");
}
BENCHMARK(soundTickWithFullPools)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_soundDebug
