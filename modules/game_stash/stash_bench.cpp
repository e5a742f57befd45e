/*
 * Measures how long the stash takes to show a report of 5000 kinds and to reorder them. Both
 * benchmarks start from LargeStash, which defines the wares, enters a game and sends the first
 * report, so the window exists before timing begins.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/loot.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/game_market/test_wares.h"
#include "modules/game_stash/stash.h"
#include "modules/testing.h"

namespace qn::game_stash {
namespace {

struct LargeStash : ModuleGame {
  LargeStash() {
    load({"game_stash"});
    game_market::defineWares(5000);
    play(1525);
    // The amounts run from 1 to 977 in a scattered order, so sorting has work to do: kind 32 gets
    // 992 % 977 + 1 = 16.
    for (std::uint32_t each = 0; each < 5000; ++each)
      report.items.push_back({std::uint16_t(game_market::kFirstWare + each), each * 31 % 977 + 1});
    server(report);
  }
  event::SupplyStash report;
};

/// Into the open window (0), or opening it (1).
void aReportOf5000StashedKinds(benchmark::State& state) {
  LargeStash game;
  for (auto _ : state) {
    state.PauseTiming();
    // Closing happens while the clock is stopped, so that only the opening is measured.
    if (state.range(0)) loaded<Stash>()->onSupplyStashClose();
    game.pass(0);
    state.ResumeTiming();
    game.server(game.report);
    root().updateLayout();
  }
  state.SetLabel("limit: 3 ms");
}
BENCHMARK(aReportOf5000StashedKinds)->Unit(benchmark::kMillisecond)->Arg(0)->Arg(1);

void orderingOf5000StashedKinds(benchmark::State& state) {
  LargeStash game;
  auto& orders = root().find<ComboBox>("sortCombo");
  for (auto _ : state) {
    orders.setCurrentIndex((orders.currentIndex() + 1) % 4);
    root().updateLayout();
  }
  state.SetLabel("limit: 3 ms");
}
BENCHMARK(orderingOf5000StashedKinds)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_stash
