#pragma once

#include <algorithm>

#include "engine/toolkit/widget.h"

// Lengths from files and scripts, limited so that their sums cannot overflow.
namespace qn {

inline int inReach(int length) {
  constexpr int kFarthest = 1'000'000;
  return std::clamp(length, -kFarthest, kFarthest);
}
inline Point inReach(Point point) { return {inReach(point.x), inReach(point.y)}; }
inline Size inReach(Size size) { return {inReach(size.width), inReach(size.height)}; }
inline Rect inReach(const Rect& rect) {
  return {inReach(rect.x), inReach(rect.y), inReach(rect.width), inReach(rect.height)};
}
inline Borders inReach(const Borders& sides) {
  return {inReach(sides.top), inReach(sides.right), inReach(sides.bottom), inReach(sides.left)};
}

}  // namespace qn
