#pragma once

#include <string_view>

#include "engine/protocol/numbers.h"

namespace qn {

// The pictures of what marks a creature, by their paths; empty for a mark without one.

std::string_view pictureOf(Skull skull);
std::string_view pictureOf(Shield shield);
std::string_view pictureOf(Emblem emblem);
std::string_view pictureOf(CreatureType type);
std::string_view pictureOf(NpcIcon icon);
/// Its picture comes and goes.
bool isBlinking(Shield shield);

/// The strip of a category's icons, 11 by 11 each, the first for icon 1.
std::string_view iconStrip(int category);
inline constexpr int kStripIcon = 11;

}  // namespace qn
