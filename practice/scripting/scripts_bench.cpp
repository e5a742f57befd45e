/*
 * Measures how fast the real shop and task scripts answer, in a whole server made for each
 * benchmark. `ScriptedWorld` opens the server in a test folder, enters the players and starts the
 * shop; a benchmark then adds what data it needs and times one compiled script function. The
 * limits stand in labels for the reader, and nothing here fails when they are passed.
 */
#include <benchmark/benchmark.h>

#include "practice/server.h"
#include "practice/test_town.h"

namespace qn::practice {
namespace {

constexpr int kRounds = 200;  // fixed, so that the million rows are written only once

/// The real town with its scripts, and players without clients: what the scripts send is encoded and goes nowhere.
struct ScriptedWorld {
  TestFolder folder;
  // Port 0 leaves the choice of a port to the system. The sources are ".", so the benchmarks have
  // to run from the project's folder to find the scripts.
  Ref<Server> server = make<Server>(Server::Options{folder.place(), "made", 0, "."});
  Game& game = server->game();

  explicit ScriptedWorld(std::uint32_t players) {
    for (std::uint32_t id = 1001; id < 1001 + players; ++id) {
      // Each player is a copy of character 1001 with an id and name of his own: 500 players take
      // the ids 1001 to 1500. Rows that exist already are kept.
      Character character = *game.characters().withId(1001);
      character.id = id;
      if (id > 1001) character.name = fmt::format("Buyer {}", id);
      game.database().execute("INSERT OR IGNORE INTO accounts (id, name) VALUES (?, ?)", {id, character.name});
      game.database().execute("INSERT OR IGNORE INTO players VALUES (?1, ?1, ?2, 1, 1)", {id, character.name});
      const auto player = make<Player>(character, game.land().types());
      game.enter(player, game.land().town().temple);
      server->topics().login(*player);
    }
    script("gameShopInitialize()");
  }
  ~ScriptedWorld() { server->destroy(); }

  void addHistory() {
    // The query counts i from 1 to a million. Since i % 1000 runs from 0 to 999, each of those
    // values gets 1000 rows.
    game.database().execute(
        "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1000000) "
        "INSERT INTO shop_history SELECT NULL, i % 1000, 1001, NOW(), 'XP Boost', -30, 0, 1, NULL FROM n");
  }
  Value script(const std::string& expression) {
    return server->topics().offered("runScript").callable()->call(List{expression});
  }
  void measure(benchmark::State& state, const std::string& statements) {
    // Compiled once, before the loop, so the rounds time only the call. Finding the player is part
    // of each round.
    const Value function = script("function() local player = Game.getPlayer(1001) " + statements + " end");
    for (auto _ : state) function.callable()->call({});
  }
};

void shopAnswersFetch(benchmark::State& state) {
  ScriptedWorld world(1);
  world.addHistory();
  world.measure(state, "gameShopFetch(player)");
  state.SetLabel("limit 3 ms");
}
BENCHMARK(shopAnswersFetch)->Iterations(kRounds)->Unit(benchmark::kMillisecond);

void shopAnswersPurchase(benchmark::State& state) {
  ScriptedWorld world(1);
  world.addHistory();
  world.game.database().execute("UPDATE accounts SET points = 1000000000");
  world.measure(state, "gameShopPurchase(player, GAME_SHOP.offers['Premium Time'][1])");
  state.SetLabel("limit 1 ms");
}
BENCHMARK(shopAnswersPurchase)->Iterations(kRounds)->Unit(benchmark::kMillisecond);

void shopPushesToFiveHundred(benchmark::State& state) {
  ScriptedWorld world(500);
  // Taken after the players have entered, so their logins do not count. The counter is the sum
  // over all rounds, not per round.
  const std::uint64_t before = world.game.database().statementsRun();
  world.measure(state, "for _, each in ipairs(Game.getPlayers()) do gameShopUpdatePoints(each) end");
  state.counters["statements"] = static_cast<double>(world.game.database().statementsRun() - before);
  state.SetLabel("limit 5 ms, no statement");
}
BENCHMARK(shopPushesToFiveHundred)->Iterations(kRounds)->Unit(benchmark::kMillisecond);

void tasksCountKill(benchmark::State& state) {
  ScriptedWorld world(1);
  world.script("Game.getPlayer(1001):setStored(1501, 1000000000)");
  world.measure(state, "TaskSystem.onKill(player, {getName = function() return 'Rat' end})");
  state.SetLabel("limit 50 us");
}
// No fixed number of rounds: this world has no long history to write, so the library may choose
// the count.
BENCHMARK(tasksCountKill)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::practice
