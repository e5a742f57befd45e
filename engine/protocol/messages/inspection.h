/*
 * Lets the player ask for details of an object, a map position or a character, and carries the
 * answers. A request gives an InspectionType with a number, or just a position, and the answers
 * repeat an InspectionType so that the receiver can tell what it is being shown. Texts arrive as
 * key and value pairs in Description, which items, worn items and characters share.
 */
#pragma once

#include "engine/protocol/records.h"

// Looking at items and characters in detail.

namespace qn::request {

struct InspectObject {
  // The empty braces value-initialise the field, so it never starts out indeterminate.
  InspectionType kind{};
  std::uint16_t itemId = 0;
};
DESCRIBE(InspectObject, kind, itemId)

struct InspectNormalObject {
  Position pos;
};
DESCRIBE(InspectNormalObject, pos)

struct InspectCharacter {
  InspectionType kind{};
  std::uint32_t creature = 0;
};
DESCRIBE(InspectCharacter, kind, creature)

}  // namespace qn::request

namespace qn::event {

struct Description {
  std::string key, value;
};
DESCRIBE(Description, key, value)

struct ItemDetail {
  InspectionType inspectionType{};
  ItemData item;
  std::string itemName;
  std::vector<Description> descriptions;
  // Free slots keep their place as 0, so the size is the number of slots: 7, 0 means two slots
  // with the second one free.
  std::vector<std::uint16_t> imbuements;  // picture numbers, 0 for a free slot
};
DESCRIBE(ItemDetail, inspectionType, item, itemName, descriptions, imbuements)

struct InspectionObject {
  // Has neither the name nor the imbuements that ItemDetail carries.
  InspectionType inspectionType{};
  ItemData item;
  std::vector<Description> descriptions;
};
DESCRIBE(InspectionObject, inspectionType, item, descriptions)

struct WornItem {
  ItemData item;
  std::string name;
  InventorySlot slot{};
  std::vector<Description> descriptions;
  std::vector<std::uint16_t> imbuements;
};
DESCRIBE(WornItem, item, name, slot, descriptions, imbuements)

struct CharacterInspection {
  InspectionType inspectionType{};
  OneLine characterName;
  // These describe the character; texts about a piece of gear are inside its WornItem.
  std::vector<Description> descriptions;
  std::vector<WornItem> inventory;
  Outfit outfit;
  std::uint32_t creatureId = 0;
};
DESCRIBE(CharacterInspection, inspectionType, characterName, descriptions, inventory, outfit, creatureId)

struct InspectionState {
  std::uint32_t creatureId = 0;
  std::uint8_t state = 0;
};
DESCRIBE(InspectionState, creatureId, state)

}  // namespace qn::event
