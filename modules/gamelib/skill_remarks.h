#pragma once

#include <optional>
#include <string>

#include "modules/gamelib/text_colors.h"

// What windows say of a character's values, and in which colour.

namespace qn {

struct SkillRemark {
  Color color{0xbb, 0xbb, 0xbb};
  std::string tooltip;
};

/// A value beside the one without gear and spells. None where there is nothing to compare.
std::optional<SkillRemark> againstBase(int value, int base);

inline constexpr int kFullStamina = 42 * 60, kRestedStamina = 40 * 60, kTiredStamina = 14 * 60,
                     kFullTraining = 12 * 60;  // minutes
/// Of the stamina bar.
SkillRemark staminaRemark(int minutes, int version, bool isPremium);
std::string percentToGo(double percent);

/// A fraction in percent, cut after two decimals.
double percentOf(double fraction);

}  // namespace qn
