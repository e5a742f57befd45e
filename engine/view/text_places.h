#pragma once

#include <optional>
#include <span>

#include "engine/base/geometry.h"

namespace qn {

/// The text's place if it covers none of these there, or else the first one straight above what is in the way; none
/// beyond the map.
std::optional<Rect> freePlaceAbove(Rect text, std::span<const Rect> taken, const Rect& map);
/// The same downwards.
std::optional<Rect> freePlaceBelow(Rect text, std::span<const Rect> taken, const Rect& map);

}  // namespace qn
