#pragma once

namespace qn {

/// For tests that play, where the processor would have to draw frames that nobody sees. A picture that is asked for
/// (Window::capture) is always drawn whole.
struct DryDrawing {
  /// Frames are laid out and painted, but their batches are not drawn.
  static inline bool isOn = false;
  /// Such frames do all of the client's own work, as a measurement needs them: what has changed is looked for too.
  static inline bool findsDamage = false;
  /// There are no frames at all.
  static inline bool skipsFrames = false;
};

}  // namespace qn
