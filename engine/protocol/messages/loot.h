#pragma once

#include "engine/protocol/records.h"

// The supply stash and quick looting.

namespace qn::request {

/// Kind 0 stows this item, 1 what a container holds, 2 all of this type.
struct StowInStash {
  Position pos;
  std::uint16_t itemId = 0, count = 0;
  std::uint8_t stackPos = 0, kind = 0;
};
DESCRIBE(StowInStash, pos, itemId, count, stackPos, kind)

struct WithdrawFromStash {
  std::uint16_t itemId = 0;
  std::uint32_t count = 0;
  std::uint8_t one = 1;  // always 1
};
DESCRIBE(WithdrawFromStash, itemId, count, one)

/// Kind 1 loots this corpse or container, 2 the corpses around.
struct QuickLoot {
  std::uint8_t kind = 0;
  std::optional<ThingRef> thing;
};
DESCRIBE(QuickLoot, kind, thing)

/// Kind 0 lists what is left, 1 what is taken.
struct SendQuickLootList {
  std::uint8_t kind = 0;
  std::vector<std::uint16_t> itemIds;
};
DESCRIBE(SendQuickLootList, kind, itemIds)

struct SendLootContainer {
  std::uint8_t action = 0, category = 0;
  Position pos;
  std::uint16_t itemId = 0;
  std::uint8_t stackPos = 0;
  bool fallback = false;
};
DESCRIBE(SendLootContainer, action, category, pos, itemId, stackPos, fallback)

}  // namespace qn::request

namespace qn::event {

struct StashedItem {
  std::uint16_t itemId = 0;
  std::uint32_t amount = 0;
};
DESCRIBE(StashedItem, itemId, amount)

struct SupplyStash {
  std::vector<StashedItem> items;
};
DESCRIBE(SupplyStash, items)

struct SpecialContainer {};
DESCRIBE(SpecialContainer)

struct LootContainer {
  std::uint8_t category = 0;
  std::uint16_t obtainerId = 0, lootId = 0;
};
DESCRIBE(LootContainer, category, obtainerId, lootId)

struct QuickLootContainers {
  bool fallback = false;
  std::vector<LootContainer> containers;
};
DESCRIBE(QuickLootContainers, fallback, containers)

}  // namespace qn::event
