/*
 * Measures two costs of a forge filled with 500 entries: opening it, and updating its bindings
 * when nothing has changed. Both benchmarks build the same fixture, which feeds one message to the
 * module.
 */
#include <benchmark/benchmark.h>

#include "engine/html/binding_watch.h"
#include "engine/protocol/messages/forge.h"
#include "modules/testing.h"

namespace qn::game_forge {
namespace {

struct FullForge : ModuleGame {
  FullForge() {
    load({"game_forge"});
    play(1525);
    // Fifty ids in ten tiers each: entry 237 gets id 123 and tier 7.
    for (std::uint16_t each = 0; each < 500; ++each)
      lists.fusionItems.push_back({std::uint16_t(100 + each / 10), std::uint8_t(each % 10), 2});
    lists.transfers.push_back({2, {lists.fusionItems, lists.fusionItems}});
    open();
  }
  void open() {
    server(lists);
    BindingWatch::the().update();
    root().updateLayout();
  }
  event::OpenForge lists{100};
};

void openingAForgeOf500Entries(benchmark::State& state) {
  FullForge game;
  for (auto _ : state) {
    // Hiding is kept off the clock, so that the time covers open() alone.
    state.PauseTiming();
    runScript("modules.game_forge.hide()");
    game.pass(0);
    state.ResumeTiming();
    game.open();
  }
  state.SetLabel("limit: 15 ms");
}
BENCHMARK(openingAForgeOf500Entries)->Unit(benchmark::kMillisecond);

void aPassOverAStillForgeOf500Entries(benchmark::State& state) {
  FullForge game;
  for (auto _ : state) BindingWatch::the().update();
  state.SetLabel("limit: 0.2 ms");
}
BENCHMARK(aPassOverAStillForgeOf500Entries)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_forge
