#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "engine/base/translation_marker.h"

namespace qn {

/// Three rising numbers of kills, at which more is known of a race. A boss's are prowess, expertise and mastery.
using KillGoals = std::array<std::uint32_t, 3>;

/// How many of them are reached.
inline int goalsReached(std::uint32_t kills, const KillGoals& goals) {
  return static_cast<int>(std::ranges::count_if(goals, [kills](std::uint32_t goal) { return kills >= goal; }));
}

struct BossCategory {
  const char* name;
  KillGoals goals;
  std::array<std::uint32_t, 3> points;  // boss points for each of them
};

inline constexpr BossCategory kBossCategories[] = {{N_("Bane"), {25, 100, 300}, {5, 15, 30}},
                                                   {N_("Archfoe"), {5, 20, 60}, {10, 30, 60}},
                                                   {N_("Nemesis"), {1, 3, 5}, {10, 30, 60}}};
inline constexpr std::uint32_t kPointsForSecondBossSlot = 1500;

/// None for an unknown number.
inline const BossCategory* bossCategory(int number) {
  return number >= 0 && number < std::ssize(kBossCategories) ? &kBossCategories[number] : nullptr;
}

}  // namespace qn
