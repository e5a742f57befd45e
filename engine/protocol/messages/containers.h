#pragma once

#include "engine/protocol/records.h"

// Open containers and what the player wears. Containers travel as their number.

namespace qn::request {

/// Without a container the item opens under a free number.
struct OpenContainer {
  ThingRef item;
  std::optional<std::uint8_t> container;
};
DESCRIBE(OpenContainer, item, container)

struct CloseContainer {
  std::uint8_t container = 0;
};
DESCRIBE(CloseContainer, container)

struct OpenParentContainer {
  std::uint8_t container = 0;
};
DESCRIBE(OpenParentContainer, container)

struct SeekInContainer {
  std::uint8_t container = 0;
  std::uint16_t firstIndex = 0;
};
DESCRIBE(SeekInContainer, container, firstIndex)

}  // namespace qn::request

namespace qn::event {

/// Takes the place of what was open under that number; no close event comes between.
struct ContainerOpen {
  std::uint8_t container = 0;
  ItemData item;
  std::string name;
  std::uint8_t capacity = 0;  // slots of one page
  std::uint16_t size = 0;     // items in all
  std::uint16_t firstIndex = 0;
  bool hasParent = false, hasPages = false, unlocked = false;
  std::vector<ItemData> items;  // of this page
};
DESCRIBE(ContainerOpen, container, item, name, capacity, size, firstIndex, hasParent, hasPages, unlocked, items)

struct ContainerClose {
  std::uint8_t container = 0;
};
DESCRIBE(ContainerClose, container)

struct AddItem {
  std::uint8_t container = 0, slot = 0;
  ItemData item;
};
DESCRIBE(AddItem, container, slot, item)

struct RemoveItem {
  std::uint8_t container = 0, slot = 0;
};
DESCRIBE(RemoveItem, container, slot)

struct ContainerUpdateItem {
  std::uint8_t container = 0, slot = 0;
  std::optional<ItemData> item;
};
DESCRIBE(ContainerUpdateItem, container, slot, item)

struct InventoryChange {
  InventorySlot slot{};
  std::optional<ItemData> item;
};
DESCRIBE(InventoryChange, slot, item)

struct CarriedItem {
  std::uint16_t itemId = 0;
  std::uint8_t tier = 0;
  std::uint32_t count = 0;
};
DESCRIBE(CarriedItem, itemId, tier, count)

/// All that is carried, closed containers included.
struct UpdateInventoryItems {
  std::vector<CarriedItem> carried;
};
DESCRIBE(UpdateInventoryItems, carried)

struct HotkeyItem {
  ItemData item;
  std::string description;
};
DESCRIBE(HotkeyItem, item, description)

struct HotkeyItems {
  std::vector<HotkeyItem> items;
};
DESCRIBE(HotkeyItems, items)

}  // namespace qn::event
