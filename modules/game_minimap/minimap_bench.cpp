/*
 * Times three waits of the minimap: saving a large explored map in the background after a short
 * walk, loading such a map, and adding and saving one mark among thousands. The land or the marks
 * are laid out and stored outside the timed part, so that only the one step counts. exploreLand
 * clears the shared store first, so each size starts afresh.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/view/minimap_store.h"
#include "modules/game_minimap/explored_map.h"
#include "modules/game_minimap/minimap_window.h"
#include "modules/testing.h"

namespace qn::game_minimap {
namespace {

void explore(int x, int y) {
  MinimapStore::explored().set(ModuleGame::at(1000 + x, 1000 + y), {true, true, 100, (x / 5 + y / 3) % 215 + 1});
}

void exploreLand(int squares) {
  MinimapStore::explored().clear();
  // Rounded down: 400'000 gives a side of 632 and so 399'424 squares.
  const int side = static_cast<int>(std::sqrt(squares));
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) explore(x, y);
}

/// What a log-out waits for, after a walk of 64 squares.
void saveExploredMapOf(benchmark::State& state) {
  ModuleGame game;
  exploreLand(static_cast<int>(state.range()));
  int walks = 0;
  for (auto _ : state) {
    state.PauseTiming();
    saveExploredMap();
    ++walks;
    // A new row each time, just above the land, so the timed call finds 64 changed squares after a
    // full save.
    for (int i = 0; i < 64; ++i) explore(i, -walks % 500);
    state.ResumeTiming();
    saveExploredMapInBackground();
  }
  saveExploredMap();
  state.SetLabel("limit 8 ms");
}
BENCHMARK(saveExploredMapOf)->Arg(400'000)->Arg(3'200'000)->Iterations(20)->Unit(benchmark::kMillisecond);

/// At a game's start.
void loadExploredMapOf(benchmark::State& state) {
  ModuleGame game;
  exploreLand(static_cast<int>(state.range()));
  saveExploredMap();
  for (auto _ : state) loadExploredMap();
  state.SetLabel("limit 8 ms");
}
BENCHMARK(loadExploredMapOf)->Arg(400'000)->Arg(3'200'000)->Unit(benchmark::kMillisecond);

/// Set, and stored a second later.
void newMarkAmong5000(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_interface", "game_minimap"});
  game.play();
  Minimap& map = loaded<MinimapWindow>()->minimap();
  int marks = 0;
  const auto add = [&] {
    ++marks;
    // Each mark needs a square of its own, since addMark ignores a taken one: the 1000th lies at
    // (1000, 1001).
    map.addMark(ModuleGame::at(1000 + marks % 1000, 1000 + marks / 1000), 3, "A mark");
  };
  while (marks < 5000) add();
  map.save();
  for (auto _ : state) {
    add();
    map.save();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(newMarkAmong5000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_minimap
