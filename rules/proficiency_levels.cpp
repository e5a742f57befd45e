/*
 * Turns the experience of a weapon into levels and percentages. A ladder views one row of a
 * constant table of rising thresholds, and its answers follow from that row and the number of
 * lanes. For an unknown class the view is empty and its thresholds read as 0.
 */
#include "rules/proficiency_levels.h"

#include <algorithm>

namespace qn {
namespace {

constexpr int kLevels = 9;

struct Column {
  std::string_view experienceClass;
  std::int64_t thresholds[kLevels];
};
constexpr Column kExperienceTable[] = {
    {"regular", {1750, 25'000, 100'000, 400'000, 2'000'000, 8'000'000, 30'000'000, 60'000'000, 90'000'000}},
    {"knight", {1250, 20'000, 80'000, 300'000, 1'500'000, 6'000'000, 20'000'000, 40'000'000, 60'000'000}},
    {"crossbow", {600, 8000, 30'000, 150'000, 650'000, 2'500'000, 10'000'000, 20'000'000, 30'000'000}},
};

int percentBetween(std::int64_t experience, std::int64_t lower, std::int64_t upper) {
  // An upper bound of 0 means that there is no such level. A width of 1 then avoids dividing by
  // zero.
  if (upper == 0) upper = lower + 1;
  const double share = (static_cast<double>(experience) - lower) / (upper - lower);
  return static_cast<int>(std::clamp(share, 0.0, 1.0) * 100);
}

}  // namespace

ProficiencyLadder::ProficiencyLadder(std::string_view experienceClass, int lanes)
    : lanes_(std::clamp(lanes, -kLevels, kLevels)) {
  const auto* column = std::ranges::find(kExperienceTable, experienceClass, &Column::experienceClass);
  if (column != std::end(kExperienceTable)) thresholds_ = column->thresholds;
}

std::int64_t ProficiencyLadder::thresholdOf(int level) const {
  return level >= 1 && level <= std::ssize(thresholds_) ? thresholds_[level - 1] : 0;
}

int ProficiencyLadder::levelAt(std::int64_t experience, bool includeMastery) const {
  // Counts the thresholds that are not above the experience, so reaching one exactly is enough:
  // 1750 gives level 1 for "regular".
  const auto reached = static_cast<int>(std::ranges::upper_bound(thresholds_, experience) - thresholds_.begin());
  return includeMastery ? reached : std::min(reached, kHighestShownLevel);
}

std::int64_t ProficiencyLadder::ceilingAt(std::int64_t experience) const {
  return thresholdOf(std::min({levelAt(experience, true) + 1, lanes_ + 2, kLevels}));
}

int ProficiencyLadder::levelPercent(std::int64_t experience, int level) const {
  return percentBetween(experience, level > 1 ? thresholdOf(level - 1) : 0, thresholdOf(level));
}

int ProficiencyLadder::totalPercent(std::int64_t experience) const {
  return percentBetween(experience, 0, masteryThreshold());
}

}  // namespace qn
