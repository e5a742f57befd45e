#pragma once

#include "practice/player.h"

namespace qn::practice {

/// Those that he has beside the ones that everybody has.
std::uint8_t boughtPreySlots(const Player& player);

}  // namespace qn::practice
