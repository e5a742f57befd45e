#pragma once

#include "engine/base/geometry.h"
#include "rules/proficiency_data.h"

// What a perk is called, what it says, and how it looks.

namespace qn::game_proficiency {

inline constexpr int kSpellAugment = 5;  // a type of perks

std::string proficiencyImage(std::string_view asset);

/// A share as a percentage without its sign, with two decimals or as few as it needs; else the whole number.
std::string formatFloatValue(double value, bool isRounded, int perkType);

struct PerkText {
  std::string name, description;
};
PerkText getBonusNameAndTooltip(const ProficiencyPerk& perk);

/// A cell of 64 by 64. Its grey form is below it; that of a spell is in the picture whose name ends in "-off".
struct PerkIcon {
  std::string source;
  Point offset;
};
PerkIcon getImageSourceAndClip(const ProficiencyPerk& perk);
/// A cell of 32 by 32, with its grey form below it.
Point getAugmentIconClip(const ProficiencyPerk& perk);

}  // namespace qn::game_proficiency
