#pragma once

#include <cstdint>

namespace qn {

/// Whether frames come in time. Nothing is drawn while nothing changes, so their number alone says little.
struct FramePace {
  static inline int fullRate = 60;        // frames a second while something moves: the display's, or the player's limit
  static inline std::int64_t missed = 0;  // since the start: those that were due while other work went on
};

}  // namespace qn
