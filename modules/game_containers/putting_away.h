#pragma once

#include "engine/game/container.h"
#include "engine/protocol/messages/actions.h"

// Emptying a container, a corpse say, into the character's own.

namespace qn::game_containers {

/// One move for each item of the page on show, the last slot first, so that none changes the slot of the next.
///
/// An item goes into the obtain container that the server names for its market category, or for unassigned things, if
/// that is worn or open; else into the backpack. What lies in a container of that kind already stays, and so do
/// containers unless they are asked for.
std::vector<request::Move> movesToPutAway(const Container& container, bool withContainers);

}  // namespace qn::game_containers
