// What scripts ask several times a step. Each figure stands beside its limit.

#include <benchmark/benchmark.h>

#include "engine/view/minimap_store.h"
#include "mods/game_bot/functions/functions.h"
#include "modules/testing.h"

namespace qn::game_bot {
namespace {

/// The destination is walled in, so the search goes everywhere before it ends beside the walls, or gives up.
void findPathToAWalledInSquare(benchmark::State& state) {
  ModuleGame game;
  game.load({});
  game.play();
  const int limit = static_cast<int>(state.range());
  const Position from{1100, 1100, 7}, to{static_cast<std::uint16_t>(1100 + limit - 2), 1100, 7};
  for (std::uint16_t y = 1000; y < 1200; ++y)
    for (std::uint16_t x = 1000; x < 1200; ++x)
      MinimapStore::explored().set({x, y, 7}, {stepsBetween({x, y, 7}, to) != 1, true, 150, 24});

  const auto tabs = make<TabBar>();
  const auto set = make<ScriptSet>("bench", LiveTable(), *tabs, ScriptSet::Host());
  addMapFunctions(*set);
  set->names().set("from", toValue(from));
  set->names().set("to", toValue(to));
  const auto search =
      set->compile("return findPath(from, to, " + std::to_string(limit) + ", {precision = 1})", "bench");
  for (auto _ : state) benchmark::DoNotOptimize(search->call({}));
  set->destroy();
  state.SetLabel(limit == 7 ? "limit 25 us" : "limit 3000 us");
}
BENCHMARK(findPathToAWalledInSquare)->Arg(7)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_bot
