#pragma once

#include "engine/protocol/records.h"

namespace qn::event {

/// A frame flashes around a creature: it has just struck at the player.
struct TimedSquare {
  std::uint32_t creature = 0;
};
DESCRIBE(TimedSquare, creature)

}  // namespace qn::event
