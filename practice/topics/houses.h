#pragma once

#include "practice/game.h"

namespace qn::practice {

/// The number of the character who rents the house of this name; 0 when nobody does.
std::uint32_t tenantOf(const Game& game, std::string_view house);

}  // namespace qn::practice
