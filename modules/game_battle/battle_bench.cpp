/*
 * Measures what the battle lists cost when a creature moves, its health changes, the character
 * steps or everything is rebuilt. Each benchmark builds a Crowd before its timed loop, then sends
 * server events or calls the rebuild directly. The labels only state a limit in the report;
 * nothing here enforces it.
 */
#include <benchmark/benchmark.h>

#include "modules/game_battle/battle.h"
#include "modules/game_battle/battle_list_manager.h"
#include "modules/game_interface/game_interface.h"
#include "modules/testing.h"

namespace qn::game_battle {
namespace {

constexpr std::uint32_t kCreatures = 200;

/// So many creatures in five lists of one order, all on the screen.
struct Crowd : ModuleGame {
  explicit Crowd(const char* sortFlag = "sortAscByDistance") {
    load({"game_interface", "game_mainpanel", "game_battle"});
    root().setSize({1920, 1400});
    play();
    BattleListManager& lists = loaded<Battle>()->lists();
    for (int i = 1; i < 5; ++i) lists.createNewInstance();
    for (const auto& [id, instance] : lists.instances()) instance->setFilter(sortFlag);
    for (std::uint32_t id = 1; id <= kCreatures; ++id) server(event::AddThing{placeOf(id), 255, creature(id)});
    pass(1000);
    root().updateLayout();
  }
  // 15 columns and 11 rows give 165 places, so with 200 creatures some share one: 166 falls on the
  // same place as 1.
  static Position placeOf(std::uint32_t n) { return at(93 + static_cast<int>(n % 15), 95 + static_cast<int>(n % 11)); }
};

void battleCreatureMoves(benchmark::State& state) {
  Crowd game;
  std::uint32_t n = 0;
  for (auto _ : state) {
    ++n;
    game.server(event::CreatureMove{1 + n % kCreatures, Crowd::placeOf(n)});
  }
  state.SetLabel("limit 20 us");
}
BENCHMARK(battleCreatureMoves)->Unit(benchmark::kMicrosecond);

void battleHealthChanges(benchmark::State& state) {
  Crowd game("sortAscByHitPoints");
  std::uint32_t n = 0;
  for (auto _ : state) {
    ++n;
    // The health runs from 1 to 97 and is never 0. As 200 is no multiple of 97, a creature gets
    // another value each round: number 2 gets 2 and then 8.
    game.server(event::CreatureHealthPercentChange{1 + n % kCreatures, static_cast<std::uint8_t>(1 + n % 97)});
  }
  state.SetLabel("limit 20 us");
}
BENCHMARK(battleHealthChanges)->Unit(benchmark::kMicrosecond);

void battleOwnStep(benchmark::State& state) {
  Crowd game;
  int n = 0;
  for (auto _ : state) {
    // x alternates between 101 and 100, so the character does not stay in place from one pass to
    // the next.
    game.server(event::CreatureMove{Crowd::kPlayer, Crowd::at(100 + ++n % 2, 100)});
    root().updateLayout();
  }
  state.SetLabel("limit 500 us");
}
BENCHMARK(battleOwnStep)->Unit(benchmark::kMicrosecond);

void battleRebuild(benchmark::State& state) {
  Crowd game;
  for (auto _ : state) {
    loaded<Battle>()->checkCreatures();
    root().updateLayout();
  }
  state.SetLabel("limit 1000 us");
}
BENCHMARK(battleRebuild)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_battle
