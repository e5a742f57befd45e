/*
 * Times rounds of 1,000 server messages against the arcs and the icon bar, with one layout of the
 * whole tree at the end of each round. The counting of layouts starts after the set-up, and the
 * benchmark fails if one of the two outer panels was laid out during the rounds.
 */
#include <benchmark/benchmark.h>

#include "modules/game_healthcircle/health_circles.h"
#include "modules/testing.h"

namespace qn::game_healthcircle {
namespace {

/// 1,000 changes of health, mana and states with five arcs and eight icons shown, and the layout that follows them.
void thousandChangesOfTheArcs(benchmark::State& state) {
  constexpr std::uint64_t kEightStates = 0b11'0110'1111;
  ModuleGame game;
  game.load({"game_interface", "game_healthcircle"});
  loaded<HealthCircles>()->setExpCircle(true);
  loaded<HealthCircles>()->setSkillCircle(true);
  game.play(1525);
  game.server(event::ManaShieldChange{50, 60});
  game.server(event::StatesChange{kEightStates});
  game.pass(300);
  root().updateLayout();

  int layouts = 0;
  for (const char* id : {"gameRootPanel", "gameMapPanel"})
    connect(game.owner.get(), root().find(id).layoutUpdated, [&layouts] { ++layouts; });
  for (auto _ : state) {
    for (std::uint32_t i = 0; i < 1000; ++i) {
      if (i % 3 == 0) game.server(event::HealthChange{i, 1000});
      if (i % 3 == 1) game.server(event::ManaChange{i, 1000});
      // Subtracting 1 clears the lowest state, so the first icon leaves and returns: i = 5 sends
      // seven states, i = 8 all eight.
      if (i % 3 == 2) game.server(event::StatesChange{kEightStates - i % 2});
    }
    root().updateLayout();
  }
  if (layouts > 0) state.SkipWithError("something outside the arcs was laid out again");
  state.SetLabel("limit 5 ms");
}
BENCHMARK(thousandChangesOfTheArcs)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_healthcircle
