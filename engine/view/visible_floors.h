#pragma once

#include "engine/game/world.h"

namespace qn {

/// The lowest floor that shows through the holes of those above it.
int lowestVisibleFloor(int z);
/// The highest floor (with the smallest number) that is drawn for a viewer at this position. A roof is hidden, with all
/// above it, when it is over him, over what he sees through a door or window, or in front of him on the screen.
int highestVisibleFloor(const World& world, const Position& from);
/// Whether a roof hides the position when the floors up to `highest` are drawn.
bool isUnderRoof(const World& world, Position at, int highest);

}  // namespace qn
