/*
 * Times what a running set costs the game: one tick over 300 macros, with none or all of them due,
 * and one turn of the player with and without handlers. A benchmark plays a game of its own, sets
 * it up before the timed loop and shows its limit as a label beside the result.
 */
#include <benchmark/benchmark.h>

#include "mods/game_bot/test_bot.h"

namespace qn::game_bot {
namespace {

struct BotGame : ModuleGame {
  BotGame() {
    loadBot();
    play();
    pass(30);
  }
};

void tickOf300Macros(benchmark::State& state, bool areDue, const char* limit) {
  BotGame game;
  ScriptSet& set = *startSet("for i = 1, 300 do macro(60000, function() end) end");
  // No script can ask for a period of 0: it stands for the time that would have to pass between two ticks.
  for (const Value& macro : set.names().child("_macros").items())
    if (areDue) fromValue<Macro*>(macro)->timeout = fromValue<Macro*>(macro)->lastExecution = 0;
  for (auto _ : state) set.tick();
  state.SetLabel(limit);
}
BENCHMARK_CAPTURE(tickOf300Macros, noneDue, false, "limit 5 us")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(tickOf300Macros, allDue, true, "limit 200 us")->Unit(benchmark::kMicrosecond);

void gameEvent(benchmark::State& state, bool isRunning, const char* limit) {
  BotGame game;
  startSet("for i = 1, 20 do onTurn(function() end) end");
  // Stops the set, so that the same signal is timed without its twenty handlers.
  if (!isRunning) loaded<Bot>()->clear();
  Creature& player = *session().localPlayer();
  for (auto _ : state) player.turned(player, Direction::North);
  state.SetLabel(limit);
}
BENCHMARK_CAPTURE(gameEvent, noSetRunning, false, "limit 50 ns");
BENCHMARK_CAPTURE(gameEvent, twentyHandlers, true, "limit 10 us")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_bot
