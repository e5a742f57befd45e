/*
 * Measures the analysers at the end of a very long hunt: counting a hit, one step of a second,
 * counting loot and supplies, and painting. Each benchmark builds its own LongHunt before the
 * timed loop, so the costly preparation isn't measured. Events go in through the server's messages
 * and time through pass(), as in a real game. The labels only state the limits; nothing here
 * enforces them.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/hunting.h"
#include "modules/game_analyser/analysers.h"
#include "modules/testing.h"

namespace qn::game_analyser {
namespace {

constexpr std::uint16_t kFirstKind = 1000, kKinds = 500;

/// Twelve hours with 500,000 hits, 500 looted kinds and 10,000 supplies in the last hour. All windows are open.
struct LongHunt : ModuleGame {
  LongHunt() {
    load({"game_interface", "game_mainpanel", "game_analyser"});
    root().setSize({1920, 1080});
    play(1525);
    // 43,200 seconds with 12 hits each make 518,400 hits; three uses a second in the last 3,600
    // make 10,800.
    for (int second = 0; second < 12 * 3600; ++second) {
      for (int i = 0; i < 12; ++i) hit(second + i);
      for (int i = 0; i < 3 && second >= 11 * 3600; ++i) use(second + i);
      pass(1000);
    }
    for (int i = 0; i < kKinds; ++i) loot(i);
    // Floating, since no column has room for all.
    runScript(R"(local x = 0
                 for _, window in pairs(modules.game_analyser.openedWindows) do
                   window:setParent(rootWidget)
                   window:open()
                   window:setRect({x = x, y = 0, width = 176, height = 600})
                   x = x + 180
                 end)");
    pass(1000);
    frame();
  }
  void hit(int n) {
    // The remainders spread the hits over three kinds, amounts from 100 to 176 and seven elements.
    server(event::ImpactTracker{static_cast<Impact>(n % 3), 100u + n % 77, static_cast<CombatElement>(n % 7), "rat"});
  }
  void loot(int n) {
    // The ids run from 1000 to 1499 and then repeat, so after the preparation further loot adds to
    // known kinds and the lists stop growing.
    server(event::LootStats{{.id = static_cast<std::uint16_t>(kFirstKind + n % kKinds)},
                            fmt::format("ware {}", n % kKinds)});
  }
  void use(int n) { server(event::SupplyTracker{static_cast<std::uint16_t>(kFirstKind + n % 20)}); }
  static void frame() { benchmark::DoNotOptimize(Interface::the().paint().size()); }
};

void analysersCountAHit(benchmark::State& state) {
  LongHunt game;
  for (int n = 0; auto _ : state) game.hit(++n);
  state.SetLabel("limit 1 us");
}
BENCHMARK(analysersCountAHit)->Iterations(200'000)->Unit(benchmark::kMicrosecond);

void analysersStep(benchmark::State& state) {
  LongHunt game;
  // Each round passes a whole second, so the named cycle comes due and the hit is counted, stepped
  // and shown.
  for (int n = 0; auto _ : state) {
    game.hit(++n);
    game.pass(1000);
  }
  state.SetLabel("limit 0.5 ms");
}
BENCHMARK(analysersStep)->Iterations(500)->Unit(benchmark::kMillisecond);

void analysersCountALootAndAUse(benchmark::State& state) {
  LongHunt game;
  for (int n = 0; auto _ : state) {
    game.loot(++n);
    game.use(n);
  }
  state.SetLabel("limit 0.2 ms each");
}
BENCHMARK(analysersCountALootAndAUse)->Iterations(2000)->Unit(benchmark::kMillisecond);

void analysersPaintFullGraphs(benchmark::State& state) {
  LongHunt game;
  for (int n = 0; auto _ : state) {
    // The hit and the step are kept out of the timing; they only give the graphs something new to
    // paint.
    state.PauseTiming();
    game.hit(++n);
    game.pass(1000);
    state.ResumeTiming();
    game.frame();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(analysersPaintFullGraphs)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_analyser
