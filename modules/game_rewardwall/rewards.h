#pragma once

#include "engine/protocol/messages/rewards.h"

namespace qn::game_rewardwall {

inline constexpr int kDays = 7, kBonuses = 6;

enum class BundleType : std::uint8_t { None, Items, Prey, XpBoost };

/// What one day of the cycle gives.
struct DayReward {
  BundleType kind = BundleType::None;
  int free = 1, premium = 1;  // items to choose, pieces of the bundle, or minutes
  std::vector<event::SelectableItem> items = {};
  std::string name = {};  // of a bundle
};
/// The day counts from 0.
DayReward rewardOfDay(const event::DailyReward& rewards, std::size_t day, bool isPremium);

/// One of the server's time values, and when it came, in seconds since 1970.
struct TimeLeft {
  static constexpr std::uint32_t kUnderAMinute = 90001;

  std::uint32_t value = 0;
  std::int64_t start = 0;

  std::int64_t seconds(std::int64_t now) const;
  std::string text(std::int64_t now) const;
  /// Of a whole day.
  double percent(std::int64_t now) const;
};

/// "default", "bronze", "silver" or "gold".
const char* streakRank(int streak);

}  // namespace qn::game_rewardwall
