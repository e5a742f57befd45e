#pragma once

#include <cstdlib>

#include "engine/protocol/numbers.h"
#include "engine/protocol/step.h"

// Which squares a client knows: those that its character may see, and a margin for steps and for tall things.

namespace qn::practice {

inline constexpr int kSightX = 9, kSightY = 7;
inline constexpr int kSightBelow = 2;  // floors up and down that are seen from there

/// By how much the squares of a floor lie further right and down than those that are drawn in the same place.
constexpr int shiftOf(const Position& from, int floor) { return from.z - floor; }

constexpr bool seesFloor(const Position& from, int floor) {
  if (from.z <= kGroundFloor) return floor <= kGroundFloor;
  return floor > kGroundFloor && std::abs(shiftOf(from, floor)) <= kSightBelow;
}

constexpr bool sees(const Position& from, const Position& at) {
  const int shift = shiftOf(from, at.z);
  return seesFloor(from, at.z) && std::abs(at.x - from.x - shift) <= kSightX &&
         std::abs(at.y - from.y - shift) <= kSightY;
}

/// On one floor, and no more steps apart than these.
inline bool isWithin(const Position& a, const Position& b, int steps) {
  return a.z == b.z && stepsBetween(a, b) <= steps;
}
/// Close enough to reach for it.
inline bool isNear(const Position& a, const Position& b) { return isWithin(a, b, 1); }

}  // namespace qn::practice
