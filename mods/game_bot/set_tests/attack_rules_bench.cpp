#include <benchmark/benchmark.h>

#include "mods/game_bot/test_bot.h"

namespace qn::game_bot {
namespace {

/// Each rule wants more monsters than there are, so that all are tried. Every fifth is an area rune.
constexpr const char* kTwentyRules = R"(
  local profile = AttackBotConfig.AttackBot[1]
  for i = 1, 20 do
    local category = i % 5 + 1
    profile.attackTable[i] = {category = category, patternCategory = ({1, 2, 3, 3, 4})[category], pattern = 3,
      spell = "exori vis", itemId = (category == 2 or category == 3) and 3161 or 0, mana = 0, count = 101, orMore = true,
      minHp = 0, maxHp = 100, cooldown = 1, monsters = true, enabled = true, description = ""}
  end
  profile.enabled, profile.Visible, profile.ignoreMana = true, false, false
  AttackBot.setActiveProfile(1)
  attack(getCreatureById(1))
  assert(getMonsters() >= 100)
  assert(target() and getBestTileByPattern(getPattern(2, 3), 0, 100))
)";

void attackRunAmong100Monsters(benchmark::State& state) {
  ModuleGame game;
  game.loadAll();
  game.play(1525);
  for (int n = 1; n <= 100; ++n) {
    const int square = n * 8 / 5;  // of the 15 by 11 in sight; some stay free for the rune
    game.server(event::AddThing{game.at(93 + square % 15, 95 + square / 15), 255, game.creature(n)});
  }
  game.pass(30);
  storeChoice({true, "Ulvane_4.8"});
  loaded<Bot>()->refresh();
  ScriptSet& set = needed(loaded<Bot>()->runningSet());
  set.compile(kTwentyRules, "bench")->call({});
  const auto run = set.compile("Ulvane.Attacks.run()", "bench");
  for (auto _ : state) run->call({});
  state.SetLabel("limit 2000 us");
}
BENCHMARK(attackRunAmong100Monsters)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_bot
