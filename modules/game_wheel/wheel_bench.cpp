/*
 * Times the wheel module on its largest realistic load: loading it, showing a server message,
 * planning points and searching gems. All but the loading benchmark start from FullWheel, which
 * has the window filled and painted before timing begins. The limits are only labels in the
 * report; nothing here fails when one is exceeded.
 */
#include <benchmark/benchmark.h>

#include "modules/game_wheel/test_wheels.h"
#include "modules/testing.h"

namespace qn::game_wheel {
namespace {

/// The window of a knight with all 4,000 points and 225 gems, four of them in their vessels.
struct FullWheel : ModuleGame {
  // Kept after the setup so that a benchmark can change it and send it again.
  event::DestinyWheel wheel = wheelWith(slicesOf({0, 1, 2, 3}), kPlayer);

  FullWheel() {
    // The module has to be loaded before the game starts and the wheel arrives, or it would miss
    // both.
    load({"game_wheel"});
    play(1525);
    server(event::VocationChange{Vocation::EliteKnight});
    for (int id = 0; id < static_cast<int>(kMostGems); ++id) {
      // Spreads the mods evenly over the gems. Gem 30 gets lesser mod 7, regular mod 23 + 8 = 31
      // and supreme mod 6 + 12 = 18.
      const auto mod = [&](int first, int count) { return static_cast<std::int16_t>(first + id % count); };
      wheel.atelierGems.push_back(gemWith(id, id % kDomains, {mod(0, 23), mod(23, 22), mod(6, 18)}));
    }
    // Their remainders by kDomains are 0 to 3, so each vessel gets one gem.
    wheel.equipedGems = {220, 221, 222, 223};
    server(wheel);
    frame();
  }
  // Using the painted size keeps the compiler from dropping the work.
  static void frame() { benchmark::DoNotOptimize(Interface::the().paint().size()); }
  // Compiled ahead, so that the loops time the call and not the compiler.
  static Ref<Callable> script(const std::string& code) {
    return ScriptHost::the().compile("local M = modules.game_wheel " + code, "/bench.lua").function;
  }
};

void loadWheelModule(benchmark::State& state) {
  ModuleGame game;
  game.load({});
  for (auto _ : state) {
    ModuleLoader::the().load("game_wheel");
    ModuleLoader::the().unload("game_wheel");
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(loadWheelModule)->Unit(benchmark::kMillisecond);

/// Full and empty in turn, so that every slice and row changes.
void wheelMessage(benchmark::State& state) {
  FullWheel game;
  // Copied with its gems; only the points differ between the two messages.
  event::DestinyWheel empty = game.wheel;
  empty.pointInvested = {};
  for (auto _ : state) {
    // Emptying the wheel is left out of the time; only the full message and its paint count.
    state.PauseTiming();
    game.server(empty);
    game.frame();
    state.ResumeTiming();
    game.server(game.wheel);
    game.frame();
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(wheelMessage)->Unit(benchmark::kMillisecond);

void wheelPointWithSummary(benchmark::State& state) {
  FullWheel game;
  // Two points are taken off so that one can be added again. The click selects slice 1, which the
  // calls without a slice then act on.
  game.script(
          "M.toggleSummary() M.onRmvOne(1) M.onRmvOne(1) "
          "M.onWheelClick(rootWidget:descendantById('icon1'):getPosition())")
      ->call({});
  const Ref<Callable> turns[] = {game.script("M.onAddOne()"), game.script("M.onRmvOne()")};
  int turn = 0;
  for (auto _ : state) {
    // Adds on even turns and removes on odd ones, so the wheel never drifts from where it began.
    turns[turn++ % 2]->call({});
    game.frame();
  }
  state.SetLabel("limit 0.5 ms");
}
BENCHMARK(wheelPointWithSummary)->Unit(benchmark::kMillisecond);

/// Outside a protection zone: a point, its apply and the answer.
void wheelHeldButton(benchmark::State& state) {
  FullWheel game;
  game.wheel.changeState = 2;
  const Ref<Callable> add = game.script("M.onAddOne(1)");
  int turn = 0;
  for (auto _ : state) {
    // Runs from 0 to 198 and starts over, so each message differs from the last and fits into a
    // byte.
    game.wheel.pointInvested[0] = static_cast<std::uint8_t>(turn++ % 199);
    game.server(game.wheel);
    add->call({});
    passTime(30);
    game.frame();
    game.sent();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(wheelHeldButton)->Unit(benchmark::kMillisecond);

void searchGems(benchmark::State& state) {
  FullWheel game;
  game.script("M.loadMenu('gemMenu')")->call({});
  Widget& search = root().find("searchText");
  int turn = 0;
  // The text changes on every turn, first to "fire" and then to "e". No frame is painted, so only
  // the search itself is timed.
  for (auto _ : state) search.setText(++turn % 2 ? "fire" : "e");
  state.SetLabel("limit 1 ms");
}
BENCHMARK(searchGems)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_wheel
