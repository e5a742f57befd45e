#pragma once

#include "engine/protocol/records.h"

// What a hunt brings and costs, and notices of what was achieved.

namespace qn::request {

struct RequestImbuementDurations {
  bool wanted = false;
};
DESCRIBE(RequestImbuementDurations, wanted)

struct ChangeTutorialVocation {
  Vocation vocation{};
};
DESCRIBE(ChangeTutorialVocation, vocation)

}  // namespace qn::request

namespace qn::event {

struct LootStats {
  ItemData item;
  std::string name;
};
DESCRIBE(LootStats, item, name)

struct SupplyTracker {
  std::uint16_t itemId = 0;
};
DESCRIBE(SupplyTracker, itemId)

/// The target names the attacker of damage received.
struct ImpactTracker {
  Impact kind{};
  std::uint32_t amount = 0;
  CombatElement element{};
  std::string target;
};
DESCRIBE(ImpactTracker, kind, amount, element, target)

struct KillTracker {
  std::string monsterName;
  Outfit outfit;
  std::vector<ItemData> droppedItems;
};
DESCRIBE(KillTracker, monsterName, outfit, droppedItems)

struct CoolingBoss {
  std::uint16_t bossRaceId = 0;
  std::uint32_t cooldownTime = 0;  // its end, in seconds since 1970
};
DESCRIBE(CoolingBoss, bossRaceId, cooldownTime)

struct BossCooldown {
  std::vector<CoolingBoss> cooldowns;
};
DESCRIBE(BossCooldown, cooldowns)

/// The category says which of the other fields there are: 1 simple, 2 achievement, 3 title, 4 level, 5 skill,
/// 6 creature, 7 boss, 8 quest, 9 cosmetic, 10 proficiency, 11 bounty task, 12 weekly task, 13 spell.
/// Skills have numbers of their own here: 1 magic, 2 sword, 3 club, 4 axe, 5 fist, 6 distance, 7 shielding, 8 fishing.
struct ClientEvent {
  std::uint8_t category = 0;
  For<&ClientEvent::category, std::uint8_t, 1> type;
  For<&ClientEvent::category, std::string, 2, 3, 8> name;
  For<&ClientEvent::category, bool, 8> completed;
  For<&ClientEvent::category, std::uint8_t, 5> skill;
  For<&ClientEvent::category, std::uint16_t, 4, 5> level;
  For<&ClientEvent::category, std::uint16_t, 6, 7> raceId;
  For<&ClientEvent::category, std::uint8_t, 6, 7> progressLevel;
  For<&ClientEvent::category, std::uint16_t, 9> lookType;
  For<&ClientEvent::category, std::string, 9> skinName;
  For<&ClientEvent::category, std::uint8_t, 9> skinType;
  For<&ClientEvent::category, std::uint16_t, 10> itemId;
  For<&ClientEvent::category, std::string, 10> message;
};
DESCRIBE(ClientEvent, category, type, name, completed, skill, level, raceId, progressLevel, lookType, skinName,
         skinType, itemId, message)

struct ActiveImbuement {
  std::uint8_t slotIndex = 0;
  std::uint16_t icon = 0;
  std::uint32_t duration = 0;  // seconds
};
DESCRIBE(ActiveImbuement, slotIndex, icon, duration)

struct TrackedItem {
  InventorySlot slot{};
  ItemData item;
  std::uint8_t imbuementSlots = 0;
  std::vector<ActiveImbuement> active;
};
DESCRIBE(TrackedItem, slot, item, imbuementSlots, active)

struct UpdateImbuementTracker {
  std::vector<TrackedItem> items;
};
DESCRIBE(UpdateImbuementTracker, items)

struct TutorialHint {
  std::uint8_t hint = 0;
};
DESCRIBE(TutorialHint, hint)

}  // namespace qn::event
