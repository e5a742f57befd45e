#pragma once

#include <map>

#include "engine/protocol/messages/tasks.h"

// The slots of preferred and unwanted creatures, as their window shows them.

namespace qn::game_taskboard {

constexpr std::uint32_t kAssignCost = 10;
/// By the slot's number.
inline const std::map<int, std::uint32_t> kUnlockCosts{{2, 300}, {3, 600}, {4, 900}, {5, 1200}};

/// One of the two cells of every slot.
struct CellKind {
  const char *field, *Field;  // in the names of a slot's fields
  std::uint16_t event::PreferredSlot::*race;
  std::uint8_t assignAction, clearAction;
};
inline constexpr CellKind kPreferredCell{"preferred", "Preferred", &event::PreferredSlot::preferred, 2, 4};
inline constexpr CellKind kUnwantedCell{"unwanted", "Unwanted", &event::PreferredSlot::unwanted, 3, 5};

/// For a server that names no price. 0 for a slot that cannot be bought.
std::uint32_t usualUnlockCost(int slotNumber);

/// What decides, besides a slot itself, which of its buttons work.
struct SlotTerms {
  std::uint64_t balance = 0;
  std::uint32_t clearCost = 0;
  bool hasSelection = false;
};
Record slotRecord(const event::PreferredSlot& slot, const SlotTerms& terms);

}  // namespace qn::game_taskboard
