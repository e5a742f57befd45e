#pragma once

#include "modules/game_taskboard/constants.h"

// A week's figures, and what is said of them.

namespace qn::game_taskboard {

struct WeekHeader {
  int difficulty = 0, remainingDays = 7, totalTaskSlots = kDefaultTaskSlots;
  std::int64_t maxExperience = 0, maxDeliveryExperience = 0;
  int completedKillTasks = 0, completedDeliveryTasks = 0;
  std::int64_t pointsEarned = 0, soulsealsEarned = 0;
  bool extraSlot = false, weeklyProgressFinished = false;

  static WeekHeader of(const Record& told);
};
DESCRIBE(WeekHeader, difficulty, remainingDays, totalTaskSlots, maxExperience, maxDeliveryExperience,
         completedKillTasks, completedDeliveryTasks, pointsEarned, soulsealsEarned, extraSlot, weeklyProgressFinished)

/// As it stands here, no week is known.
struct WeekSummary {
  Value points = 0, seals = 0;  // texts, once they are known
  int remainingDays = 0, progressPercent = 0;
  bool offersExtraSlot = false, hasCompletedAny = false;
  std::string experience, progressTooltip, pointsTooltip, sealsTooltip, kills, deliveries;

  static WeekSummary of(const WeekHeader& week);
};

/// How much of the progress bar so many completed tasks fill, from 0 to 100. Its sections are equally wide.
int progressPercent(int completed);

}  // namespace qn::game_taskboard
