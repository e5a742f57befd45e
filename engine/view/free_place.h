#pragma once

#include <limits>
#include <optional>
#include <span>

#include "engine/base/geometry.h"

namespace qn {

/// Where a text covers none of these: the place nearest to where it is wanted, inside the map; none without room, or
/// with the nearest farther away than this.
std::optional<Rect> freePlace(const Rect& wanted, std::span<const Rect> taken, const Rect& map,
                              int farthest = std::numeric_limits<int>::max());

}  // namespace qn
