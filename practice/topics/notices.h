#pragma once

#include "practice/player.h"

// What makes a client show a banner or take a screenshot. The numbers are those of the messages.

namespace qn::practice {

enum class Hint : std::uint8_t { TooHeavy = 10, NoAmmunition = 11, NoSoul = 13 };
enum class Moment : std::uint8_t {
  Achievement = 1,
  DeathByMonster = 5,
  DeathByPlayer = 6,
  LevelUp = 7,
  PlayerKill = 9,
  SkillUp = 12,
  LowHealth = 15
};

void giveHint(Player& player, Hint hint);
void suggestScreenshot(Player& player, Moment moment);
/// Fist to Fishing; none for the magic level.
void announceSkill(Player& player, std::optional<Skill> skill, int level);

}  // namespace qn::practice
