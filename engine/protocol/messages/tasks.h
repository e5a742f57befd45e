#pragma once

#include "engine/protocol/records.h"

// The task board: bounties, weekly tasks, its shop and soul seals.

namespace qn::request {

/// 0 rerolls, 1 selects a task, 2 claims the reward, 3 sets the difficulty, 4 asks for all, 5 claims the daily token.
struct SendBountyTaskAction {
  std::uint8_t action = 0;
  std::uint16_t argument = 0;
};
DESCRIBE(SendBountyTaskAction, action, argument)

struct UpgradeBountyTalisman {
  std::uint8_t stat = 0;
};
DESCRIBE(UpgradeBountyTalisman, stat)

/// 0 asks, 1 buys a slot, 2 and 3 set the preferred and the unwanted creature, 4 and 5 remove them.
struct SendBountyPreferredAction {
  std::uint8_t action = 0;
  std::uint8_t slot = 0;  // from 1
  std::uint16_t raceId = 0;
};
DESCRIBE(SendBountyPreferredAction, action, slot, raceId)

/// 0 sets the difficulty, 1 delivers, 2 asks for all.
struct SendWeeklyTaskAction {
  std::uint8_t action = 0, argument = 0;
};
DESCRIBE(SendWeeklyTaskAction, action, argument)

struct RequestTaskShop {};
DESCRIBE(RequestTaskShop)

struct BuyTaskShopOffer {
  std::uint16_t offerId = 0;
};
DESCRIBE(BuyTaskShopOffer, offerId)

struct FightSoulseal {
  std::uint16_t raceId = 0;
};
DESCRIBE(FightSoulseal, raceId)

}  // namespace qn::request

namespace qn::event {

struct BountyState {
  std::uint16_t rerollPoints = 0;
  std::uint8_t claimDaily = 0, difficulty = 0;
};
DESCRIBE(BountyState, rerollPoints, claimDaily, difficulty)

struct BountyTask {
  std::uint8_t taskIndex = 0;
  std::uint16_t raceId = 0, currentKills = 0, totalKills = 0;
  std::uint8_t rarity = 0, isActive = 0, isCompleted = 0;
  std::uint32_t rewardXp = 0;
  std::uint16_t rewardPoints = 0;
  std::uint8_t rewardReroll = 0;
};
DESCRIBE(BountyTask, taskIndex, raceId, currentKills, totalKills, rarity, isActive, isCompleted, rewardXp, rewardPoints,
         rewardReroll)

struct BountyTalisman {
  std::uint16_t currentValue = 0;  // hundredths of a percent
  std::uint16_t nextValue = 0;     // 0 when it is the last
  std::uint32_t upgradeCost = 0;
};
DESCRIBE(BountyTalisman, currentValue, nextValue, upgradeCost)

struct BountyServerData {
  BountyState state;
  std::vector<BountyTask> monsters;
  std::vector<BountyTalisman> talismans;
};
DESCRIBE(BountyServerData, state, monsters, talismans)

struct BountyKillUpdate {
  std::uint16_t raceId = 0, currentKills = 0, totalKills = 0;
  std::uint8_t completed = 0;
};
DESCRIBE(BountyKillUpdate, raceId, currentKills, totalKills, completed)

struct PreferredSlot {
  std::uint8_t slot = 0, locked = 0;
  std::uint16_t preferred = 0, unwanted = 0;
  std::uint32_t price = 0;
};
DESCRIBE(PreferredSlot, slot, locked, preferred, unwanted, price)

struct PreferredServerData {
  std::vector<PreferredSlot> slots;
  std::uint32_t removeCost = 0;
  std::vector<std::uint16_t> raceIds;
};
DESCRIBE(PreferredServerData, slots, removeCost, raceIds)

struct WeeklyState {
  std::uint16_t currentPlayerLevel = 0;
  std::uint8_t difficulty = 0;  // 0 when none is chosen
  std::uint8_t remainingDays = 0, totalTaskSlots = 0;
  std::uint32_t maxExperience = 0, maxDeliveryExperience = 0;
  std::uint8_t completedKillTasks = 0, completedDeliveryTasks = 0;
  std::uint32_t pointsEarned = 0, soulsealsEarned = 0;
  std::uint8_t extraSlot = 0, weeklyProgressFinished = 0;
};
DESCRIBE(WeeklyState, currentPlayerLevel, difficulty, remainingDays, totalTaskSlots, maxExperience,
         maxDeliveryExperience, completedKillTasks, completedDeliveryTasks, pointsEarned, soulsealsEarned, extraSlot,
         weeklyProgressFinished)

struct WeeklyKillTask {
  std::uint16_t raceId = 0;  // 0 for any
  std::uint16_t current = 0, total = 0;
  std::uint8_t state = 0;  // 1 when finished
};
DESCRIBE(WeeklyKillTask, raceId, current, total, state)

struct WeeklyDelivery {
  std::uint16_t itemId = 0, current = 0, total = 0;
  std::uint8_t claimed = 0;
  std::uint8_t state = 0;  // 1 when there are enough
  std::uint8_t slotIndex = 0;
};
DESCRIBE(WeeklyDelivery, itemId, current, total, claimed, state, slotIndex)

struct WeeklyServerData {
  WeeklyState state;
  std::vector<WeeklyKillTask> monsters;
  std::vector<WeeklyDelivery> items;
};
DESCRIBE(WeeklyServerData, state, monsters, items)

struct WeeklyKillUpdate {
  std::uint16_t raceId = 0, currentKills = 0, totalKills = 0;
  std::uint8_t completed = 0;
};
DESCRIBE(WeeklyKillUpdate, raceId, currentKills, totalKills, completed)

/// What a type of offer lacks is 0 or empty.
struct TaskShopOffer {
  std::uint16_t id = 0;
  std::string title, description;
  std::uint32_t price = 0;
  std::uint8_t bought = 0;
  std::uint8_t offerType = 0;  // 0 item, 1 mount, 2 outfit, 3 two items, 4 bonus promotion, 5 weekly expansion
  std::uint16_t lookType = 0;
  std::uint8_t lookHead = 0, lookBody = 0, lookLegs = 0, lookFeet = 0, lookAddons = 0;
  std::uint16_t itemId = 0;
  std::uint8_t maxPurchases = 0, currentPurchases = 0;
  std::uint32_t nextCost = 0;
};
DESCRIBE(TaskShopOffer, id, title, description, price, bought, offerType, lookType, lookHead, lookBody, lookLegs,
         lookFeet, lookAddons, itemId, maxPurchases, currentPurchases, nextCost)

struct ShopData {
  std::vector<TaskShopOffer> offers;
};
DESCRIBE(ShopData, offers)

struct ShopResult {
  std::uint16_t offerId = 0;
  std::uint8_t code =
      0;  // 0 bought, 1 not found, 2 already bought, 3 too few points, 4 base outfit needed, 5 store inbox error
};
DESCRIBE(ShopResult, offerId, code)

struct Soulseal {
  std::uint16_t raceId = 0;
  std::optional<std::string> name;
  std::optional<Outfit> outfit;
  std::optional<std::uint8_t> category;
  std::uint16_t soulsealPoints = 0;
  bool done = false;
};
DESCRIBE(Soulseal, raceId, name, outfit, category, soulsealPoints, done)

struct SoulsealsData {
  std::vector<Soulseal> seals;
};
DESCRIBE(SoulsealsData, seals)

}  // namespace qn::event
