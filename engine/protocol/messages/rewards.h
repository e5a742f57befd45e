#pragma once

#include "engine/protocol/records.h"

// Daily rewards and blessings.

namespace qn::request {

struct RequestRewardWall {};
DESCRIBE(RequestRewardWall)

struct RequestRewardHistory {};
DESCRIBE(RequestRewardHistory)

/// Token 0 at a shrine, 1 uses an access from the store; the choice counts pieces of each item.
struct ClaimDailyReward {
  std::uint8_t token = 0;
  Ordered<std::uint16_t, std::uint8_t> choice;
};
DESCRIBE(ClaimDailyReward, token, choice)

struct RequestBlessings {};
DESCRIBE(RequestBlessings)

}  // namespace qn::request

namespace qn::event {

/// Times: 0 none, 90001 less than a minute, above 1000000000 seconds since 1970, else seconds from now.
struct OpenRewardWall {
  std::uint8_t bonusShrines = 0;  // 1 at a shrine
  std::uint32_t nextRewardTime = 0;
  std::uint8_t dayStreakDay = 0, wasDailyRewardTaken = 0;
  std::string errorMessage;
  std::uint32_t tokens = 0;
  std::uint32_t timeLeft = 0;
  std::uint16_t dayStreakLevel = 0;
  std::optional<std::uint8_t> canGetReward;  // 2 when it can be claimed
};
DESCRIBE(OpenRewardWall, bonusShrines, nextRewardTime, dayStreakDay, wasDailyRewardTaken, errorMessage, tokens,
         timeLeft, dayStreakLevel, canGetReward)

struct CloseRewardWall {};
DESCRIBE(CloseRewardWall)

struct ServerError {
  std::uint8_t code = 0;
  std::string text;
};
DESCRIBE(ServerError, code, text)

struct StreakBonus {
  std::string name;
  std::uint8_t id = 0;  // the streak that it needs
};
DESCRIBE(StreakBonus, name, id)

struct SelectableItem {
  std::uint16_t itemId = 0;
  std::string name;
  std::uint32_t weight = 0;  // hundredths of an ounce
};
DESCRIBE(SelectableItem, itemId, name, weight)

struct BundleItem {
  std::uint8_t bundleType = 0;  // 1 items, 2 fixed, 3 experience boost
  std::uint16_t itemId = 0;     // minutes of a boost
  std::uint8_t count = 0;
  std::string name;
};
DESCRIBE(BundleItem, bundleType, itemId, count, name)

struct Reward {
  std::vector<SelectableItem> selectableItems;
  std::uint8_t itemsToSelect = 0;
  std::vector<BundleItem> bundleItems;
};
DESCRIBE(Reward, selectableItems, itemsToSelect, bundleItems)

struct DailyReward {
  std::vector<StreakBonus> bonuses;
  std::array<Reward, 7> freeRewards{}, premiumRewards{};
};
DESCRIBE(DailyReward, bonuses, freeRewards, premiumRewards)

struct RewardHistoryEntry {
  std::uint32_t time = 0;
  std::uint8_t unused = 0;
  std::string text;
  std::uint16_t streak = 0;
};
DESCRIBE(RewardHistoryEntry, time, unused, text, streak)

struct RewardHistory {
  std::vector<RewardHistoryEntry> entries;
};
DESCRIBE(RewardHistory, entries)

struct DailyRewardState {
  std::uint8_t state = 0;  // 0 collected, 1 not collected, 2 not available
};
DESCRIBE(DailyRewardState, state)

struct RestingArea {
  std::uint8_t zone = 0;  // 1 inside
  std::uint8_t state = 0;
  std::string text;
};
DESCRIBE(RestingArea, zone, state, text)

struct BlessingCount {
  std::uint8_t playerBlessCount = 0, store = 0;
};
DESCRIBE(BlessingCount, playerBlessCount, store)

struct BlessingLog {
  std::uint32_t timestamp = 0;
  std::string historyMessage;
};
DESCRIBE(BlessingLog, timestamp, historyMessage)

/// Losses in percent.
struct BlessingsDialog {
  std::vector<BlessingCount> blesses;
  std::uint8_t promotion = 0, pvpMinXpLoss = 0, pvpMaxXpLoss = 0, pveExpLoss = 0, equipPvpLoss = 0, equipPveLoss = 0;
  std::vector<BlessingLog> logs;
};
DESCRIBE(BlessingsDialog, blesses, promotion, pvpMinXpLoss, pvpMaxXpLoss, pveExpLoss, equipPvpLoss, equipPveLoss, logs)

}  // namespace qn::event
