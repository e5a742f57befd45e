/*
 * Checks the time values and the borrowed bundle with fixed numbers.
 */
#include "modules/game_rewardwall/rewards.h"

#include <gtest/gtest.h>

namespace qn::game_rewardwall {
namespace {

TEST(RewardTimes, AreDurationsMomentsOrTheLastMinute) {
  constexpr std::int64_t kStart = 1'800'000'000, kNow = kStart + 600;
  // 600 s have passed: 500 falls to -100 and is held at 0, 90000 leaves 89400, which is 24 h 50
  // min, and kStart + 4259 is a timestamp with 3659 s to go.
  const std::tuple<std::uint32_t, const char*, std::int64_t> cases[] = {
      {0, "00:00", 0},
      {500, "00:00", 0},
      {90001, "< 1 min", 59},
      {90000, "24:50", 89400},
      {kStart + 4259, "01:00", 3659},
      {kStart, "00:00", 0},
  };
  for (const auto& [value, text, seconds] : cases) {
    const TimeLeft left{value, kStart};
    EXPECT_EQ(left.text(kNow), text) << value;
    EXPECT_EQ(left.seconds(kNow), seconds) << value;
    EXPECT_LE(left.percent(kNow), 100) << value;
  }
}

TEST(RewardDays, BorrowTheBundleOfTheOtherKindOfAccount) {
  event::DailyReward rewards;
  // Type 3 is XpBoost, so 30 is taken as minutes. The free side has no bundle, hence its 0 below.
  rewards.premiumRewards[0].bundleItems = {{3, 30, 1, ""}};
  const DayReward boost = rewardOfDay(rewards, 0, false);
  EXPECT_EQ(boost.kind, BundleType::XpBoost);
  EXPECT_EQ(std::pair(boost.free, boost.premium), std::pair(0, 30));
  EXPECT_EQ(rewardOfDay(rewards, 1, true).kind, BundleType::None);
}

}  // namespace
}  // namespace qn::game_rewardwall
