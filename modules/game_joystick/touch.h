#pragma once

#include <optional>

#include "engine/base/geometry.h"
#include "engine/protocol/numbers.h"

namespace qn::game_joystick {

/// Where a finger lies on the pad: 0 at its left and top edges, 1 at the others.
struct Touch {
  double x = 0.5, y = 0.5;
};

/// None in the middle of the pad.
std::optional<Direction> directionOf(Touch touch);
/// From the middle, in pixels: the knob follows the finger, but stays within its circle.
Point knobOffset(Touch touch);

}  // namespace qn::game_joystick
