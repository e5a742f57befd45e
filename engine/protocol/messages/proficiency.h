#pragma once

#include "engine/protocol/field_list.h"
#include "engine/protocol/records.h"

// What a character learns with each weapon.

namespace qn::request {

/// 0 asks for one weapon, 1 for all.
struct SendWeaponProficiencyAction {
  std::uint8_t action = 0;
  For<&SendWeaponProficiencyAction::action, std::uint16_t, 0> itemId;
};
DESCRIBE(SendWeaponProficiencyAction, action, itemId)

/// Two lists of one length; both empty remove every perk.
struct ApplyWeaponProficiency {
  std::uint16_t itemId = 0;
  std::vector<std::uint8_t> levels, positions;
};
DESCRIBE(ApplyWeaponProficiency, itemId, levels, positions)

}  // namespace qn::request

namespace qn::event {

struct Perk {
  std::uint8_t level = 0, position = 0;
  Value asValue() const { return fieldList(*this); }
};
DESCRIBE(Perk, level, position)

struct WeaponProficiencyInfo {
  std::uint16_t itemId = 0;
  std::uint32_t experience = 0;
  std::vector<Perk> perks;
  std::optional<std::uint8_t> marketCategory;
};
DESCRIBE(WeaponProficiencyInfo, itemId, experience, perks, marketCategory)

struct WeaponProficiencyExperience {
  std::uint16_t itemId = 0;
  std::uint32_t experience = 0;
  bool unusedPerk = false;
};
DESCRIBE(WeaponProficiencyExperience, itemId, experience, unusedPerk)

}  // namespace qn::event
