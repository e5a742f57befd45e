/*
 * Times how long the skills window needs to take in a change of nearly every value it shows and to
 * lay itself out again. Modules and game are set up once before the loop, so only the messages and
 * the layout are measured.
 */
#include <benchmark/benchmark.h>

#include "modules/testing.h"

namespace qn::game_skills {
namespace {

/// Every value of the character is another one, and the open window is laid out.
void allValuesOfACharacter(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_interface", "game_mainpanel", "game_skills"});
  game.play(1525);
  std::uint8_t n = 0;
  for (auto _ : state) {
    // Runs from 1 to 99 and back to 1, so no round repeats the value before it and none can pass
    // as unchanged.
    n = n % 99 + 1;
    const double share = n / 1000.0;
    const auto send = [&](const auto&... messages) { (game.server(messages), ...); };
    send(event::ExperienceChange{n * 1000u}, event::LevelChange{n, n}, event::HealthChange{n, 100},
         event::ManaChange{n, 100}, event::SoulChange{n}, event::FreeCapacityChange{n * 1.0},
         event::TotalCapacityChange{n}, event::StaminaChange{n}, event::OfflineTrainingChange{n},
         event::RegenerationChange{n}, event::SpeedChange{n}, event::BaseSpeedChange{n}, event::MagicLevelChange{n, n},
         event::BaseMagicLevelChange{n});
    for (int id = 0; id <= static_cast<int>(Skill::Fishing); ++id)
      send(event::SkillChange{static_cast<Skill>(id), n, n}, event::BaseSkillChange{static_cast<Skill>(id), n});
    send(event::FlatDamageHealingChange{n}, event::AttackInfoChange{n}, event::ConvertedDamageChange{},
         event::ImbuementsChange{share, share, share, share, share},
         event::DefenseInfoChange{n, n, n, share, share, share},
         event::CombatAbsorbValuesChange{{{CombatElement::Fire, share}}},
         event::ForgeBonusesChange{share, share, share});
    // Layout belongs to the cost, so it is forced within the timed loop.
    root().updateLayout();
  }
  // A label for the reader; exceeding it fails nothing.
  state.SetLabel("limit: 200 us");
}
BENCHMARK(allValuesOfACharacter)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_skills
