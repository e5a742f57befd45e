/*
 * Measures the larger set's route, depositor and supply check against a long route and many kinds
 * of loot. RouteGame writes those files before it refreshes the bot, so that the set starts with
 * them. Each benchmark then hands measure() a piece of Lua that prepares the state and returns the
 * function to be timed. The limits are shown as labels and not enforced.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/protocol/messages/containers.h"
#include "engine/system/data.h"
#include "mods/game_bot/set_folder.h"
#include "mods/game_bot/test_bot.h"

namespace qn::game_bot {
namespace {

/// The larger set, with a route of 2,000 rows and 300 kinds of loot.
struct RouteGame : ModuleGame {
  RouteGame() {
    loadAll();
    play(1525);
    pass(30);
    // Before the two files are written: they would create the set's folder, and a set that exists
    // is not copied.
    copyMissingSets("/mods/game_bot/default_configs");
    std::string route;
    for (int row = 0; row < 2000; ++row) route += fmt::format("label:place {}\n", row);
    List loot;
    // Ids 5000 to 5299, none of which openContainers() puts into a bag.
    for (int id = 5000; id < 5300; ++id) loot.push_back(Record{{"id", id}, {"count", 1}});
    Files::the().write("/bot/Ulvane_4.8/cavebot_configs/A.cfg", route);
    Files::the().write("/bot/Ulvane_4.8/targetbot_configs/A.json",
                       jsonEncode(Record{{"looting", Record{{"items", loot}}}}, 2));
    storeChoice({true, "Ulvane_4.8"});
    loaded<Bot>()->refresh();
  }

  // Every slot is filled with a stack of item 3031, so 20 containers of 20 make 400 stacks. Both
  // counts end up in a byte and must stay below 256.
  void openContainers(int count, int items) {
    for (int number = 0; number < count; ++number) {
      event::ContainerOpen window;
      window.container = static_cast<std::uint8_t>(number);
      window.item = {2854, 1};
      window.name = "backpack";
      window.capacity = static_cast<std::uint8_t>(items);
      window.items.assign(items, {3031, 5});
      server(window);
    }
  }

  /// The statements run once, and give the function that is measured.
  void measure(benchmark::State& state, const char* statements, const char* limit) {
    // Compiling and preparing happen once, outside the timing. Locals of the statements live on in
    // the returned function, as the counter of the "save" case does.
    const Ref<Callable> work = needed(loaded<Bot>()->runningSet()).compile(statements, "bench")->call({}).callable();
    for (auto _ : state) work->call({});
    state.SetLabel(limit);
  }
};

void routeOf2000Rows(benchmark::State& state, const char* statements, const char* limit) {
  RouteGame().measure(state, statements, limit);
}
// Each run flips the state, so the time is a mean of switching on and switching off.
BENCHMARK_CAPTURE(routeOf2000Rows, onOrOff, "return function() CaveBot.setOn(CaveBot.isOff()) end", "limit 8 ms")
    ->Unit(benchmark::kMillisecond);
// The list is emptied first, so that no row from an earlier run can be used again.
BENCHMARK_CAPTURE(routeOf2000Rows, loadedAnew,
                  "return function() CaveBot.actionList:destroyChildren() CaveBot.setOn(CaveBot.isOff()) end",
                  "limit 20 ms: each row is a widget")
    ->Unit(benchmark::kMillisecond);
// The row gets a new value in each run, "1", "2" and so on, so that save() has a change to write
// each time.
BENCHMARK_CAPTURE(routeOf2000Rows, save,
                  "local row, n = CaveBot.currentRow(), 0 "
                  "return function() n = n + 1 row.value = tostring(n) CaveBot.save() end",
                  "limit 5 ms")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(routeOf2000Rows, oneRun, "CaveBot.setOn() return CaveBot.step", "limit 20 us")
    ->Unit(benchmark::kMicrosecond);

/// No item is loot, so that each one is looked at. HealBot would ask what its potions are, which is unknown here.
void depositorRun(benchmark::State& state) {
  RouteGame game;
  game.openContainers(20, 20);
  // With an empty delay(), the callback's pauses have no effect on the next run. The assert ends
  // the benchmark if the callback does not report success.
  game.measure(state,
               "HealBot.setOff() local wait = delay function delay() end "
               "return function() assert(CaveBot.Actions.depositor.callback('no', 0)) end",
               "limit 2 ms: it looks beside him for each open bag");
}
BENCHMARK(depositorRun)->Unit(benchmark::kMillisecond);

void hasEnoughOf20Supplies(benchmark::State& state) {
  RouteGame game;
  game.openContainers(16, 36);
  // Twenty ids, of which only 3031 is in the bags; the 16 containers hold 576 stacks to look
  // through.
  game.measure(state, "for id = 3031, 3050 do Supplies.addSupplyItem(id, 0, 10) end return Supplies.hasEnough",
               "limit 0.3 ms");
}
BENCHMARK(hasEnoughOf20Supplies)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_bot
