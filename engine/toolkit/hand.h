#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "engine/base/geometry.h"

// What the input router asks some widgets, so that a hand which is late or shakes does what the player means.
namespace qn {

/// A widget in which others move what the player sees, such as a column of windows.
class MovedByOthers {
 public:
  virtual ~MovedByOthers() = default;
  /// Where the player's point lies now, if what he has seen there was moved just before his hand arrived. None: it has
  /// gone.
  virtual std::optional<Point> aimedPoint(Point point) const = 0;
};

/// A draggable widget that stays, while something is dragged out of it: a slot, the map. In others a few pixels are a
/// drag.
class DragSource {
 public:
  virtual ~DragSource() = default;
  /// Whether the pointer, which went down at `pressed`, still makes a click.
  virtual bool isStillClick(Point pressed, Point now) const = 0;

 protected:
  /// The answer of a slot: the pointer has not left it, though a hand at its edge may shake.
  static bool isStillInside(const Rect& slot, Point pressed, Point now) {
    constexpr int kShaky = 12;
    return slot.contains(now) || std::max(std::abs(now.x - pressed.x), std::abs(now.y - pressed.y)) < kShaky;
  }
};

}  // namespace qn
