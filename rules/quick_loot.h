#pragma once

#include "engine/things/thing_type.h"

// The numbers in the messages about quick loot.

namespace qn {

/// What SendLootContainer asks for. A category has a container for loot, and an obtainer for what comes otherwise.
enum class LootAction : std::uint8_t {
  ChooseObtainer,
  ClearObtainer,
  OpenObtainer,
  SetFallback,
  ChooseLoot,
  ClearLoot,
  OpenLoot
};

constexpr bool isForObtainer(LootAction action) { return action <= LootAction::OpenObtainer; }

inline constexpr std::uint8_t kLootThisOne = 1, kLootAround = 2;     // kinds of QuickLoot
inline constexpr std::uint8_t kSkipList = 0, kAcceptList = 1;        // kinds of SendQuickLootList
inline constexpr std::uint8_t kGoldLoot = 30, kUnassignedLoot = 31;  // categories, beside the market's

inline std::uint8_t lootCategoryOf(const ThingType& item) {
  const bool isGold = item.id() == 3031 || item.id() == 3035 || item.id() == 3043;
  return isGold ? kGoldLoot : item.record().market ? item.record().market->category : kUnassignedLoot;
}

}  // namespace qn
