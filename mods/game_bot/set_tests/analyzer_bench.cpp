/*
 * Measures the larger set in a simulated game: refreshing it, a tick with its features switched
 * on, and looting one item when 300 kinds are already recorded. Each benchmark starts from a
 * LargerSetGame, which logs in, stores the choice of the set and then refreshes the bot. The
 * limits are labels beside the results; exceeding one makes nothing fail.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/containers.h"
#include "engine/protocol/messages/player.h"
#include "mods/game_bot/test_bot.h"

namespace qn::game_bot {
namespace {

struct LargerSetGame : ModuleGame {
  explicit LargerSetGame(int version) {
    loadAll();
    play(version);
    pass(30);
    storeChoice({true, "Ulvane_4.8"});
    loaded<Bot>()->refresh();
  }
  // Asked of the bot each time, because a refresh may replace the running set.
  static ScriptSet& set() { return needed(loaded<Bot>()->runningSet()); }
  static void runInSet(const char* code) { set().compile(code, "bench")->call({}); }
};

void loadingTheLargerSet(benchmark::State& state) {
  LargerSetGame game(1525);
  for (auto _ : state) loaded<Bot>()->refresh();
  state.SetLabel("limit 50 ms, when he switches it on: 120 scripts are read and compiled");
}
BENCHMARK(loadingTheLargerSet)->Unit(benchmark::kMillisecond);

void idleTickOfTheLargerSet(benchmark::State& state) {
  LargerSetGame game(1525);
  // The loop also writes "enabled" into storage._macros, where it would stand among the macros'
  // own entries, so it is taken out again before they are switched on.
  game.runInSet(R"(
    for _, record in pairs(storage) do
      if type(record) == "table" and record ~= storage.BOTserver then record.enabled = true end
    end
    storage._macros.enabled = nil
    for _, each in ipairs(_macros) do each.setOn() end
  )");
  // What the switching on sets off runs here, outside the timed loop.
  game.pass(3000);
  for (auto _ : state) game.pass(10);
  state.SetLabel("limit 100 us");
}
BENCHMARK(idleTickOfTheLargerSet)->Unit(benchmark::kMicrosecond);

/// At the version in which the set frames the slots itself.
void oneLootedItemAmong300Kinds(benchmark::State& state) {
  constexpr std::uint16_t kBag = 100, kKinds = 300;
  LargerSetGame game(860);
  Definitions definitions;
  // Ids 100 to 400: the bag and 300 kinds of loot.
  for (std::uint16_t id = kBag; id <= kBag + kKinds; ++id)
    definitions.things[0].push_back(
        {.id = id, .name = "thing " + std::to_string(id), .attributes = {ThingAttribute::Pickupable}});
  ThingTypes::the().setDefinitions(std::move(definitions));
  double capacity = 1e6;
  game.server(event::FreeCapacityChange{capacity});
  game.runInSet(R"(
    g_files.write(configDir .. "/targetbot_configs/bench.json", '{"looting": {"containers": [{"id": 100}]}}')
    storage._configs.targetbot_configs.selected = "bench"
  )");
  // The looting file is written and selected before this refresh, so that the set starts with it.
  loaded<Bot>()->refresh();
  for (std::uint8_t number = 0; number < 16; ++number)
    game.server(event::ContainerOpen{.container = number,
                                     .item = {.id = kBag},
                                     .name = "bag",
                                     .capacity = 36,
                                     .size = 34,
                                     .items = std::vector(34, ItemData{.id = kBag + 1})});
  int looted = 0;
  const auto loot = [&] {
    game.server(event::FreeCapacityChange{--capacity});
    // The ids go round: the first item is 101, the 300th is 400, and the next is 101 again.
    game.server(event::AddItem{0, 0, {.id = static_cast<std::uint16_t>(kBag + 1 + looted++ % kKinds)}});
    // The bag now holds 35 items, the last in slot 34. Removing that one brings it back to 34, so
    // it does not fill up however many runs are timed.
    game.server(event::RemoveItem{0, 34});
    game.pass(10);
  };
  while (looted < kKinds) loot();
  // Each kind has been looted once by now, 400 as the last. The assert shows that the set has
  // counted it, and the page is opened so that the timed runs include keeping it up to date.
  game.runInSet("assert(Analyzer.getLootedAmount(400) == 1) Ulvane.Hunt.pages.LootAnalyzer:getParent():open()");
  for (auto _ : state) loot();
  state.SetLabel("limit 2000 us");
}
BENCHMARK(oneLootedItemAmong300Kinds)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_bot
