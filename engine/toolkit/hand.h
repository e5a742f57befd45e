#pragma once

#include <optional>

#include "engine/base/geometry.h"

// What the input router asks some widgets, so that a hand which is late or shakes does what the player means.
namespace qn {

/// A container whose children move without the player's doing, as after a server's answer: a column of windows.
class ShiftingContainer {
 public:
  virtual ~ShiftingContainer() = default;
  enum class Hand { Presses, Drops };
  /// Where the player's point lies now, if what he has seen there has moved just before his hand arrived. None: it has
  /// gone. A press on a child that has just come is meant for that if he waits for it.
  virtual std::optional<Point> aimedPoint(Point point, Hand hand) const = 0;
};

/// A draggable widget that stays, while something is dragged out of it: a slot, the map. In others a few pixels are a
/// drag.
class DragSource {
 public:
  virtual ~DragSource() = default;
  /// Whether the pointer, which went down at `pressed`, still makes a click.
  virtual bool isStillClick(const Rect& widget, Point pressed, Point now) const {
    return isShaky(widget, pressed, now);
  }
  /// It has not left the place, though a hand at its edge may shake.
  static bool isShaky(const Rect& place, Point pressed, Point now) {
    constexpr int kShaky = 12;
    return place.contains(now) || distance(now, pressed) < kShaky;
  }
};

}  // namespace qn
