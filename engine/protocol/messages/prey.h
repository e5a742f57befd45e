#pragma once

#include "engine/protocol/records.h"

// Preys: creatures that a player hunts with a bonus. Every message counts slots from 0.

namespace qn::request {

struct RequestPreyState {};
DESCRIBE(RequestPreyState)

/// 0 rerolls the list, 1 the bonus, 2 chooses from the list, 3 asks for all creatures, 4 chooses from those, 5 sets the
/// option.
struct SendPreyAction {
  std::uint8_t slot = 0, action = 0;
  std::uint16_t number = 0;
};
DESCRIBE(SendPreyAction, slot, action, number)

}  // namespace qn::request

namespace qn::event {

struct PreyBonus {
  std::uint8_t type = 0;  // 0 damage boost, 1 damage reduction, 2 experience, 3 loot, 4 none
  std::uint16_t value = 0;
  std::uint8_t grade = 0;
};
DESCRIBE(PreyBonus, type, value, grade)

/// "free" is in minutes until the list rerolls for nothing, "cards" are wildcards.
struct PreyLocked {
  std::uint8_t slot = 0, unlockState = 0;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
};
DESCRIBE(PreyLocked, slot, unlockState, free, cards)

struct PreyInactive {
  std::uint8_t slot = 0;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
};
DESCRIBE(PreyInactive, slot, free, cards)

struct PreyActive {
  std::uint8_t slot = 0;
  std::string creatureName;
  Outfit outfit;
  PreyBonus bonus;
  std::uint16_t secondsLeft = 0;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
  std::uint8_t option = 0;
};
DESCRIBE(PreyActive, slot, creatureName, outfit, bonus, secondsLeft, free, cards, option)

struct PreySelection {
  std::uint8_t slot = 0;
  std::vector<std::string> names;
  std::vector<Outfit> outfits;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
  std::uint8_t option = 0;
};
DESCRIBE(PreySelection, slot, names, outfits, free, cards, option)

struct PreySelectionChangeMonster {
  std::uint8_t slot = 0;
  std::vector<std::string> names;
  std::vector<Outfit> outfits;
  PreyBonus bonus;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
  std::uint8_t option = 0;
};
DESCRIBE(PreySelectionChangeMonster, slot, names, outfits, bonus, free, cards, option)

struct PreyListSelection {
  std::uint8_t slot = 0;
  std::vector<std::uint16_t> raceIds;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
  std::uint8_t option = 0;
};
DESCRIBE(PreyListSelection, slot, raceIds, free, cards, option)

struct PreyWildcardSelection {
  std::uint8_t slot = 0;
  std::vector<std::uint16_t> raceIds;
  std::uint32_t free = 0;
  std::uint16_t cards = 0;
  std::uint8_t option = 0;
};
DESCRIBE(PreyWildcardSelection, slot, raceIds, free, cards, option)

struct PreyTimeLeft {
  std::uint8_t slot = 0;
  std::uint16_t seconds = 0;
};
DESCRIBE(PreyTimeLeft, slot, seconds)

struct PreyFreeRerolls {
  std::uint8_t slot = 0;
  std::uint32_t minutes = 0;
};
DESCRIBE(PreyFreeRerolls, slot, minutes)

struct PreyRerollPrice {
  std::uint32_t gold = 0;
};
DESCRIBE(PreyRerollPrice, gold)

}  // namespace qn::event
