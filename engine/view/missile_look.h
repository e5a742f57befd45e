#pragma once

#include <cstdlib>

#include "engine/view/figure_cache.h"

namespace qn {

/// A missile's picture looks where it flies, in the nearest of eight directions.
inline void aim(FigureLook& missile, int dx, int dy) {
  const auto part = [](int along, int across) {
    return static_cast<std::uint8_t>(std::abs(along) * 5 < std::abs(across) * 2 ? 1 : along < 0 ? 0 : 2);
  };
  missile.x = part(dx, dy);
  missile.y = part(dy, dx);
}

}  // namespace qn
