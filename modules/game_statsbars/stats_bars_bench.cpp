/*
 * Times how the bars follow a burst of 1,000 server events with one layout pass at its end, and
 * fails the run if that pass spread to the panels around them. The setup has a layout pass of its
 * own before the counters are connected, so only layouts caused by the loop are counted.
 */
#include <benchmark/benchmark.h>

#include "modules/game_statsbars/skill_rows.h"
#include "modules/game_statsbars/stats_bars.h"
#include "modules/testing.h"

namespace qn::game_statsbars {
namespace {

/// 1,000 changes of a mage's health, mana and states with all skill rows shown, and the layout that follows them.
void thousandChangesOfTheStatsBars(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_interface", "game_statsbars", "game_healthinfo"});
  for (const SkillRow& row : skillRows()) row.setWanted(true);
  game.play(1525);
  game.server(event::VocationChange{Vocation::Sorcerer});
  root().updateLayout();

  int layouts = 0;
  for (const char* id : {"gameRootPanel", "gameMapPanel", "gameMainRightPanel"})
    connect(game.owner.get(), root().find(id).layoutUpdated, [&layouts] { ++layouts; });
  for (auto _ : state) {
    for (std::uint32_t i = 0; i < 1000; ++i) {
      // The remainder by 3 gives one event a step: 334 health, 333 mana and 333 state changes.
      // States come at 2, 5, 8 and so on, so their value alternates between 0 and 1.
      if (i % 3 == 0) game.server(event::HealthChange{i, 1000});
      if (i % 3 == 1) game.server(event::ManaChange{i, 1000});
      if (i % 3 == 2) game.server(event::StatesChange{i % 2});
    }
    root().updateLayout();
  }
  if (layouts > 0) state.SkipWithError("something outside the bars was laid out again");
  state.SetLabel("limit 5 ms");
}
BENCHMARK(thousandChangesOfTheStatsBars)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_statsbars
