/*
 * Turns the server's record of a week into a typed header, and that header into the texts and
 * figures shown for it. WeekHeader::of() reads the record, and WeekSummary::of() derives the rest
 * from the header, with the help of progressPercent() and pointsTooltip(). No state is kept here,
 * so a summary has to be made anew whenever its header changes.
 */
#include "modules/game_taskboard/week.h"

#include "modules/game_taskboard/helpers.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_taskboard {
namespace {

// The header doesn't carry the reward multiplier, so it is worked back from the points earned and
// the completed tasks.
std::string pointsTooltip(const WeekHeader& week) {
  const auto* difficulty = std::ranges::find(kDifficulties, week.difficulty, &Difficulty::id);
  // A difficulty that isn't in the table counts as the table's first one.
  const std::int64_t forKill = (difficulty == std::end(kDifficulties) ? kDifficulties : difficulty)->killTaskPoints;
  const std::int64_t base = week.completedKillTasks * forKill + week.completedDeliveryTasks * kDeliveryTaskPoints;
  // Division rounded to the nearest whole number, and at least 1. With a base of 300 and 750
  // earned, the quotient is 2 and the remainder 150, which doubled reaches 300, so 3 is shown. A
  // base of 0 would divide by zero and gives 1 instead.
  const std::int64_t multiplier =
      base > 0 ? std::max<std::int64_t>(week.pointsEarned / base + (week.pointsEarned % base * 2 >= base), 1) : 1;
  return tr(
      "Hunting Task Points:\n\n   %d * %d  (Kill Tasks)\n+ %d * %d  (Delivery Tasks)\n"
      "--------------------------------------\n= %s  base points\nx %d  reward multiplier\n= %s  Hunting Task Points",
      week.completedKillTasks, forKill, week.completedDeliveryTasks, kDeliveryTaskPoints, groupThousands(base),
      multiplier, groupThousands(week.pointsEarned));
}

}  // namespace

WeekHeader WeekHeader::of(const Record& told) {
  // Counts and flags pass through 16 bits, while experience, points and soulseals keep 64.
  const auto count = [&](const char* field, int otherwise = 0) -> int {
    return fromValue<std::uint16_t>(wholeIn(told, field, otherwise));
  };
  // The values are matched by position, so they have to follow the order of WeekHeader's members.
  return {count("difficulty"),
          count("remainingDays", 7),
          count("totalTaskSlots", kDefaultTaskSlots),
          wholeIn(told, "maxExperience"),
          wholeIn(told, "maxDeliveryExperience"),
          count("completedKillTasks"),
          count("completedDeliveryTasks"),
          wholeIn(told, "pointsEarned"),
          wholeIn(told, "soulsealsEarned"),
          count("extraSlot") == 1,
          count("weeklyProgressFinished") == 1};
}

WeekSummary WeekSummary::of(const WeekHeader& week) {
  const int kills = week.completedKillTasks, deliveries = week.completedDeliveryTasks;
  // progressPercent and pointsTooltip are also members here and hide the functions of the same
  // name, hence the qualified calls.
  return {
      .points = groupThousands(week.pointsEarned),
      .seals = groupThousands(week.soulsealsEarned),
      .remainingDays = week.remainingDays,
      .progressPercent = game_taskboard::progressPercent(kills + deliveries),
      .offersExtraSlot = !week.extraSlot,
      .hasCompletedAny = kills + deliveries > 0,
      .experience = week.maxExperience > 0
                        ? tr("Each kill task rewards you with %s XP and each delivery task will reward you with %s XP.",
                             groupThousands(week.maxExperience), groupThousands(week.maxDeliveryExperience))
                        : "",
      .progressTooltip = tr("Kill Tasks: %d\nDelivery Tasks: %d\nTotal: %d", kills, deliveries, kills + deliveries),
      .pointsTooltip = game_taskboard::pointsTooltip(week),
      .sealsTooltip = tr("You receive %d Soulseal for each completed task. Soulseals can be\n"
                         "used in the Soulpit. Click the obelisk there, then your character to\n"
                         "open a menu where you can select a creature you want to\nchallenge on your own.",
                         kSoulsealsPerTask),
      .kills = tr("You have completed %d / %d kill tasks.", kills, week.totalTaskSlots),
      .deliveries = tr("You have completed %d / %d delivery tasks.", deliveries, week.totalTaskSlots)};
}

int progressPercent(int completed) {
  constexpr int kSectionPercent = 100 / kWeeklySections;
  for (int section = 0; section < kWeeklySections; ++section) {
    // Section n lies between thresholds n and n + 1, so the table needs one entry more than there
    // are sections.
    const int from = kWeeklyThresholds[section], to = kWeeklyThresholds[section + 1];
    // If the second section ran from 4 to 8 tasks and sections were 25 wide, 6 tasks would give 25
    // + 2 * 25 / 4 = 37, with the fraction cut off.
    if (completed < to)
      return section * kSectionPercent + (std::max(completed, 0) - from) * kSectionPercent / (to - from);
  }
  // Reached once the last threshold is met or passed.
  return 100;
}

}  // namespace qn::game_taskboard
