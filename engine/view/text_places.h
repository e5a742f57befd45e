#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace qn {

/// Straight above what is in the way, or else below it; none without room on the map.
std::optional<Rect> freePlace(const Rect& wanted, std::span<const Rect> taken, const Rect& map);

/// Moves texts, the newest first, so that none covers another or what is taken: an older one goes above a newer one,
/// and where the map ends, all of them come down. The oldest of very many become empty.
void stackTexts(std::vector<Rect>& texts, std::vector<Rect> taken, const Rect& map);

}  // namespace qn
