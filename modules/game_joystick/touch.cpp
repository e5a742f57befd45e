/*
 * Pure arithmetic from a touch to a walking direction and to the knob's place. Both clamp the
 * touch to the pad where they measure from its middle.
 */
#include "modules/game_joystick/touch.h"

#include <algorithm>
#include <cmath>

namespace qn::game_joystick {

namespace {

constexpr double kCorner = 0.3, kDeadCentre = 0.1;  // of the pad's width
constexpr double kKnobRadius = 75;

double fromMiddle(double place) { return std::clamp(place, 0.0, 1.0) - 0.5; }

}  // namespace

std::optional<Direction> directionOf(Touch touch) {
  using enum Direction;
  // Corners come first: x 0.2 with y 0.8 is SouthWest, though neither axis leads.
  const bool isWest = touch.x<kCorner, isEast = touch.x> 1 - kCorner;
  if (touch.y < kCorner && (isWest || isEast)) return isWest ? NorthWest : NorthEast;
  if (touch.y > 1 - kCorner && (isWest || isEast)) return isWest ? SouthWest : SouthEast;

  const double x = fromMiddle(touch.x), y = fromMiddle(touch.y);
  if (std::abs(x) <= kDeadCentre && std::abs(y) <= kDeadCentre) return std::nullopt;
  // On a tie the horizontal axis wins.
  if (std::abs(y) > std::abs(x)) return y < 0 ? North : South;
  return x < 0 ? West : East;
}

Point knobOffset(Touch touch) {
  const double x = fromMiddle(touch.x) * 2, y = fromMiddle(touch.y) * 2;
  // Only touches beyond the circle are pulled in: the corner (1, 1) has length 1.41 and gives (53,
  // 53), the right edge (75, 0).
  const double scale = kKnobRadius / std::max(std::hypot(x, y), 1.0);
  return {static_cast<int>(std::lround(x * scale)), static_cast<int>(std::lround(y * scale))};
}

}  // namespace qn::game_joystick
