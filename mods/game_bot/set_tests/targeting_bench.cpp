// The target engine's pass, and what scripts ask the larger set's library many times a second.

#include <benchmark/benchmark.h>

#include "mods/game_bot/test_bot.h"

namespace qn::game_bot {
namespace {

// A logged-in game in which no set has been chosen yet. Creatures are added first; measure() then
// starts the set among them, prepares it and times the work.
struct CrowdGame : ModuleGame {
  CrowdGame() {
    loadAll();
    play(1525);
  }

  /// Spread over so many squares to each side; where they are too few, several share one.
  void add(int count, CreatureType type, int across, int down) {
    const int width = 2 * across + 1, squares = width * (2 * down + 1);
    for (int n = 0; n < count; ++n) {
      // Steps of 13 scatter the creatures, and reach every square before one repeats, as long as
      // 13 does not divide the number of squares. The middle square, 100/100, is swapped for the
      // first. With 3 to each side there are 49 squares and the middle is 24: creature 32 gives
      // 416 % 49 = 24 and so joins creature 0 on square 0.
      const int square = n * 13 % squares == squares / 2 ? 0 : n * 13 % squares;
      ++lastId_;
      // Monsters share ten names, "Kind 0" to "Kind 9", while each player has one of his own, made
      // from his id.
      ThingData thing = creature(lastId_, fmt::format("Kind {}", type == CreatureType::Player ? lastId_ : n % 10));
      thing.creature->type = type;
      server(event::AddThing{at(100 - across + square % width, 100 - down + square / width), 255, thing});
    }
  }

  void measure(benchmark::State& state, const char* setName, const char* preparation, const char* work) {
    pass(30);
    storeChoice({true, setName});
    loaded<Bot>()->refresh();
    ScriptSet& set = needed(loaded<Bot>()->runningSet());
    set.compile(preparation, "bench")->call({});
    // Compiled once, so that the loop times the call alone.
    const auto run = set.compile(work, "bench");
    for (auto _ : state) run->call({});
  }

 private:
  // Counts on over all calls of add(), so that players added after monsters get ids of their own.
  std::uint32_t lastId_ = 0;
};

/// Ten of the rules hold for each monster.
constexpr const char* kHundredRules = R"(
  TargetBot.Creature.resetConfigs()
  for i = 1, 100 do TargetBot.Creature.addConfig({name = "kind " .. i % 10, priority = i % 7, chase = true}) end
  TargetBot.runPass()
  assert(TargetBot.lastPass.danger > 0)
)";

// Forty monsters with ten names make four of each name, to be held against a hundred rules.
void targetingPass(benchmark::State& state, const char* setName) {
  CrowdGame game;
  game.add(40, CreatureType::Monster, 3, 3);
  game.measure(state, setName, kHundredRules, "TargetBot.runPass()");
  state.SetLabel("limit 1500 us");
}
BENCHMARK_CAPTURE(targetingPass, smallerSet, "cavebot_1.3")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(targetingPass, largerSet, "Ulvane_4.8")->Unit(benchmark::kMicrosecond);

/// All players are friends, so that no search ends early.
constexpr const char* kListedNames = R"(
  storage.playerList = {friendList = {}, enemyList = {}, blackList = {}, groupMembers = true}
  for i = 1, 500 do storage.playerList.friendList[i] = "Kind " .. 501 - i end
  assert(getMonsters() >= 100 and isSafe(10))
)";

void libraryQuery(benchmark::State& state, int players, const char* query, const char* limit) {
  CrowdGame game;
  game.add(100, CreatureType::Monster, 7, 5);
  // After the 100 monsters, 100 players get the ids 101 to 200. The friend list runs from "Kind
  // 500" down to "Kind 1", so their names stand at places 301 to 400, far from its start.
  game.add(players, CreatureType::Player, 7, 5);
  game.measure(state, "Ulvane_4.8", kListedNames, query);
  state.SetLabel(limit);
}
BENCHMARK_CAPTURE(libraryQuery, getMonsters, 100, "getMonsters()", "limit 200 us")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(libraryQuery, getPlayers, 100, "getPlayers()", "limit 200 us")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(libraryQuery, isSafe, 100, "isSafe(10)", "limit 200 us")->Unit(benchmark::kMicrosecond);
// No players are added here. The assert is part of the timed work and fails when no square is
// found.
BENCHMARK_CAPTURE(libraryQuery, bestTile, 0, "assert(getBestTileByPatern(largeRuneArea, 2))", "limit 1000 us")
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_bot
