/*
 * Measures how long one change to a shown loot list of 2000 ids takes, from the edit through the
 * message to the window's new layout.
 */
#include <benchmark/benchmark.h>

#include "modules/game_quickloot/quick_loot.h"
#include "modules/testing.h"

namespace qn::game_quickloot {
namespace {

void oneMoreIdInAShownLootListOf2000(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_quickloot"});
  session().forceLogout();
  session().setClientVersion(1525);
  session().open([](const OutputMessage&) {});  // the test's server would write each list out as text
  game.enter();
  game.pass(1);
  QuickLoot& loot = *loaded<QuickLoot>();
  // Filled while the window is still hidden, so these 2000 edits do not refresh it.
  for (std::uint16_t id = 100; id < 2100; ++id) loot.addLootList(id);
  loot.show();
  for (auto _ : state) {
    // 5000 lies outside the ids 100 to 2099, so adding and removing take turns and the length
    // stays at 2000 or 2001.
    loot.lootExists(5000) ? loot.removeLootList(5000) : loot.addLootList(5000);
    root().updateLayout();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(oneMoreIdInAShownLootListOf2000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_quickloot
