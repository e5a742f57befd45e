#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace qn {

/// How much experience a weapon needs for each level of its proficiency.
class ProficiencyLadder {
 public:
  /// The two above it only count for mastery.
  static constexpr int kHighestShownLevel = 7;

  /// An unknown class has no levels. `lanes` is the number of levels that have perks.
  ProficiencyLadder(std::string_view experienceClass, int lanes);

  /// 0 for a level that there is not.
  std::int64_t thresholdOf(int level) const;
  /// Two levels above the last lane.
  std::int64_t masteryThreshold() const { return thresholdOf(lanes_ + 2); }
  bool isMastered(std::int64_t experience) const { return experience >= masteryThreshold(); }
  int levelAt(std::int64_t experience, bool includeMastery = false) const;
  /// The next threshold on the way to mastery; beyond it, the last one.
  std::int64_t ceilingAt(std::int64_t experience) const;

  // From 0 to 100, rounded down.

  int levelPercent(std::int64_t experience, int level) const;
  int totalPercent(std::int64_t experience) const;

 private:
  std::span<const std::int64_t> thresholds_;
  int lanes_;
};

}  // namespace qn
