#pragma once

#include <array>
#include <span>
#include <string>

#include "engine/protocol/records.h"

namespace qn::game_tutorial {

/// What a card tells of a vocation. Its texts are English: the template translates them.
struct VocationCard {
  std::string id;
  Vocation vocationId{};
  std::string name;  // also that of its key preset and of its hotkey set
  std::string role, specialties;
  std::array<int, 2> spells{};  // ids of the spell catalogue
  std::array<std::uint16_t, 6> gear{};
};
DESCRIBE(VocationCard, id, vocationId, name, role, specialties, spells, gear)

/// From left to right.
std::span<const VocationCard> vocationCards();

}  // namespace qn::game_tutorial
