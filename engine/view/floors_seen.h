#pragma once

#include "engine/game/world.h"

namespace qn {

/// The lowest floor that shows through the holes of those above it.
int lowestFloorSeen(int z);
/// The highest floor (with the smallest number) that hides nothing of who stands there: a roof over him, over what he
/// sees through a door or window, or, in the picture, in front of him goes away with all above it.
int highestFloorSeen(const World& world, const Position& from);
/// Whether a roof hides the place from who sees the floors up to the highest.
bool isUnderRoof(const World& world, Position at, int highest);

}  // namespace qn
