/*
 * Measures two costly displays: the bestiary tracker with 250 creatures, and the map tab over a
 * large explored area. Both load the modules and fill the data before the timed loop, and paint in
 * every round. The map benchmarks share ExploredWorld, which writes straight into the explored
 * minimap instead of walking there.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/cyclopedia.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_minimap/minimap.h"
#include "modules/game_minimap/minimap_window.h"
#include "modules/testing.h"

namespace qn::game_cyclopedia {
namespace {

void paintFrame() { benchmark::DoNotOptimize(Interface::the().paint().size()); }

void trackerCountsAKill(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_interface", "game_mainpanel", "game_cyclopedia"});
  game.play(1525);
  StaticData data;
  event::CyclopediaTracker list;
  for (std::uint16_t id = 1; id <= 250; ++id) {
    data.races.push_back({id, fmt::format("Creature of the kind {}", id * 77 % 250)});
    list.entries.push_back({id, id * 31u % 500, 25, 250, 500, 1});
  }
  ThingTypes::the().setStaticData(data);
  runScript("modules.game_cyclopedia.toggleBestiaryTracker()");
  for (std::size_t kill = 0; auto _ : state) {
    // One kill goes to the next entry in turn, but the whole list is sent again, so a round covers
    // taking all 250 entries for a single change.
    ++list.entries[++kill % list.entries.size()].kills;
    game.server(list);
    paintFrame();
  }
  state.SetLabel("limit 500 us");
}
BENCHMARK(trackerCountsAKill)->Unit(benchmark::kMicrosecond);

/// 2,000 by 2,000 squares with 2,000 marks.
struct ExploredWorld : ModuleGame {
  ExploredWorld() {
    load({"game_interface", "game_mainpanel", "game_minimap", "game_cyclopedia"});
    play(1525, {1000, 1000, 7});
    for (std::uint16_t y = 0; y < 2000; ++y) {
      for (std::uint16_t x = 0; x < 2000; ++x)
        MinimapStore::explored().set({x, y, 7}, {.minimapColor = 1 + (x / 9 + y / 7) % 200});
      // One mark per row, at columns that do not repeat, spreads the marks over the whole area.
      loaded<MinimapWindow>()->minimap().addMark({std::uint16_t(y * 7919 % 2000), y, 7}, y % 20, "A place");
    }
  }
  static Cyclopedia& cyclopedia() { return *loaded<Cyclopedia>(); }
};

void cyclopediaOpensMap(benchmark::State& state) {
  ExploredWorld game;
  for (auto _ : state) {
    game.cyclopedia().hide();
    game.cyclopedia().show("map");
    paintFrame();
    game.pass(1);
  }
  state.SetLabel("limit 100 ms");
}
BENCHMARK(cyclopediaOpensMap)->Unit(benchmark::kMillisecond);

void cyclopediaPansMap(benchmark::State& state) {
  ExploredWorld game;
  game.cyclopedia().show("map");
  auto& map = game.cyclopedia().ui().find<game_minimap::Minimap>("minimap");
  map.setZoom(static_cast<int>(state.range(0)));
  for (int frame = 0; auto _ : state) {
    // The direction turns every 200 frames, so the view swings to and fro and stays over the
    // explored squares.
    map.move(++frame / 200 % 2 ? 1 : -1, 0);
    paintFrame();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(cyclopediaPansMap)->ArgName("zoom")->Arg(3)->Arg(-2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_cyclopedia
