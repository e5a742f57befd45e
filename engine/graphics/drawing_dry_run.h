#pragma once

#include "engine/graphics/window.h"

namespace qn {

/// Skips rendering in played tests, where the processor would have to draw frames that nobody sees. A requested picture
/// (Window::capture) is always drawn whole.
struct DrawingDryRun {
  /// Frames are laid out and painted, but their batches are not drawn.
  static inline bool isOn = false;
  /// Such frames also compute the damaged areas, so that a measurement covers all of the client's own work.
  static inline bool findsDamage = false;
  /// There are no frames at all.
  static inline bool skipsFrames = false;
};

}  // namespace qn
