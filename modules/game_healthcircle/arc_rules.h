#pragma once

#include <span>

#include "engine/game/local_player.h"

namespace qn::game_healthcircle {

/// 0 without a maximum, and never more than 100.
double percentOf(const Gauge& gauge);
/// From the middle of a map view of this height to the inner edge of an arc.
int ringDistance(int mapHeight);

/// What the lower arc can show.
struct ArcSkill {
  const char *key, *name, *color;
  std::optional<Skill> skill;  // none: the magic level

  int percent(const LocalPlayer& player) const;
};
std::span<const ArcSkill> arcSkills();
/// The magic level for an unknown key.
const ArcSkill& arcSkill(std::string_view key);

}  // namespace qn::game_healthcircle
