/*
 * Turns the server's rewards and time values into what the wall shows. rewardOfDay reduces the
 * rewards of both kinds of account to one DayReward. TimeLeft builds its text and percentage on
 * seconds(), so that they agree.
 */
#include "modules/game_rewardwall/rewards.h"

#include <fmt/format.h>

#include <algorithm>

namespace qn::game_rewardwall {
namespace {

constexpr std::int64_t DAILY_REWARD_CYCLE = 86400;
constexpr std::uint32_t kLargestDuration = 1'000'000'000;  // a larger value is a timestamp

const event::BundleItem* bundleOf(const event::Reward& reward) {
  return reward.bundleItems.empty() ? nullptr : &reward.bundleItems.front();
}

}  // namespace

DayReward rewardOfDay(const event::DailyReward& rewards, std::size_t day, bool isPremium) {
  const event::Reward &free = rewards.freeRewards.at(day), &premium = rewards.premiumRewards.at(day);
  const event::Reward &own = isPremium ? premium : free, &other = isPremium ? free : premium;
  if (!own.selectableItems.empty())
    return {BundleType::Items, free.itemsToSelect, premium.itemsToSelect, own.selectableItems};

  // An account without a bundle borrows kind and name from the other one, while its own amount
  // stays 0.
  const event::BundleItem* bundle = bundleOf(own) ? bundleOf(own) : bundleOf(other);
  if (!bundle) return {};
  const bool isBoost = bundle->bundleType == static_cast<std::uint8_t>(BundleType::XpBoost);
  const auto amountOf = [&](const event::Reward& reward) -> int {
    const event::BundleItem* first = bundleOf(reward);
    // A boost carries its minutes in itemId, a prey bundle its pieces in count.
    return !first ? 0 : isBoost ? first->itemId : first->count;
  };
  return {isBoost ? BundleType::XpBoost : BundleType::Prey,
          amountOf(free),
          amountOf(premium),
          {},
          bundle->name.empty() ? "Prey Wildcard" : bundle->name};
}

std::int64_t TimeLeft::seconds(std::int64_t now) const {
  // A marker, not a time: it must be caught before the arithmetic, which would take 90001 for a
  // duration.
  if (value == kUnderAMinute) return 59;
  // A timestamp is measured against now, while a duration loses the time since it came: 90000
  // after 600 s leaves 89400.
  return std::max<std::int64_t>(value > kLargestDuration ? value - now : value - (now - start), 0);
}

std::string TimeLeft::text(std::int64_t now) const {
  if (value == kUnderAMinute) return "< 1 min";
  return fmt::format("{:02}:{:02}", seconds(now) / 3600, seconds(now) / 60 % 60);
}

double TimeLeft::percent(std::int64_t now) const {
  // Capped at one day, so 89400 s still gives 100.
  return static_cast<double>(std::min(seconds(now), DAILY_REWARD_CYCLE)) / DAILY_REWARD_CYCLE * 100;
}

const char* streakRank(int streak) {
  return streak >= 100 ? "gold" : streak >= 50 ? "silver" : streak >= 25 ? "bronze" : "default";
}

}  // namespace qn::game_rewardwall
