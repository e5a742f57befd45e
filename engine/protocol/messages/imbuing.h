#pragma once

#include "engine/protocol/field_list.h"
#include "engine/protocol/records.h"

// Imbuing items with powers for a time.

namespace qn {

/// From this version on the player chooses between an item and a scroll first, and no imbuement fails.
inline constexpr int kSureImbuingSince = 1510;

}  // namespace qn

namespace qn::request {

struct SelectImbuementItem {
  std::uint16_t itemId = 0;
  Position pos;
  std::uint8_t stackPos = 0;
};
DESCRIBE(SelectImbuementItem, itemId, pos, stackPos)

struct SelectImbuementScroll {};
DESCRIBE(SelectImbuementScroll)

struct ApplyImbuement {
  std::uint8_t slot = 0;
  std::uint32_t imbuementId = 0;
  Until<kSureImbuingSince, bool> protection;
};
DESCRIBE(ApplyImbuement, slot, imbuementId, protection)

struct ClearImbuement {
  std::uint8_t slot = 0;
};
DESCRIBE(ClearImbuement, slot)

struct CloseImbuingWindow {};
DESCRIBE(CloseImbuingWindow)

}  // namespace qn::request

namespace qn::event {

struct ImbuementSource {
  ItemData item;
  std::string description;
};
DESCRIBE(ImbuementSource, item, description)

struct Imbuement {
  std::uint32_t id = 0;
  std::string name, description, group;
  std::optional<std::uint8_t> type;  // 0 basic, 1 intricate, 2 powerful
  std::uint16_t imageId = 0;
  std::uint32_t duration = 0;  // seconds
  std::uint32_t cost = 0, protectionCost = 0;
  std::uint8_t successRate = 0;  // percent
  std::vector<ImbuementSource> sources;
};
DESCRIBE(Imbuement, id, name, description, group, type, imageId, duration, cost, protectionCost, successRate, sources)

struct OpenImbuingWindow {};
DESCRIBE(OpenImbuingWindow)

struct ImbuedSlot {
  Imbuement imbuement;
  std::uint32_t seconds = 0, clearCost = 0;
  Value asValue() const { return fieldList(*this); }
};
DESCRIBE(ImbuedSlot, imbuement, seconds, clearCost)

struct ImbuementItem {
  std::uint16_t itemId = 0;
  std::uint8_t tier = 0, slots = 0;
  std::map<std::uint8_t, ImbuedSlot> activeSlots;
  std::vector<Imbuement> imbuements;
  std::vector<ItemData> ownedSources;
};
DESCRIBE(ImbuementItem, itemId, tier, slots, activeSlots, imbuements, ownedSources)

struct ImbuementScroll {
  std::vector<Imbuement> imbuements;
  std::vector<ItemData> ownedSources;
};
DESCRIBE(ImbuementScroll, imbuements, ownedSources)

struct CloseImbuingWindow {};
DESCRIBE(CloseImbuingWindow)

struct MessageDialog {
  std::uint8_t type = 0;  // 0 success, 1 error, 2 roll failed, 3 station not found, 10 and 11 clearing, 20 and 21 prey
  std::string text;
};
DESCRIBE(MessageDialog, type, text)

}  // namespace qn::event
