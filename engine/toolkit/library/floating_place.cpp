/*
 * Converts rectangles between frames, pushes them into a room, and finds a window's new place when
 * its room changes size, with both axes computed separately.
 */
#include "engine/toolkit/library/floating_place.h"

#include <algorithm>
#include <cmath>

#include "engine/toolkit/widget.h"

namespace qn {

namespace {
/// On one axis, from the start of the room; `free` is the way that the window has there.
int along(int left, int free, int freeNow) {
  // With 100 pixels free before and 200 now, a window left at 80 has share 0.8 and lands at 160.
  // One left at 110 counts as 100, share 1, and lands at 200 plus the 10 that stuck out.
  const int way = std::clamp(left, 0, std::max(free, 0));
  const double share = free > 0 ? static_cast<double>(way) / free : 0;
  return static_cast<int>(std::lround(std::max(freeNow, 0) * share)) + left - way;
}
}  // namespace

Rect rectWithin(const Widget& frame, const Widget& widget) { return widget.rect().moved(Point() - frame.position()); }

Rect movedInto(const Rect& room, const Rect& own) {
  const auto within = [](int at, int size, int from, int to) { return std::max(std::min(at, to - size), from); };
  return {within(own.x, own.width, room.x, room.right()), within(own.y, own.height, room.y, room.bottom()), own.width,
          own.height};
}

Point floatingPlace(const Rect& left, const Rect& before, const Rect& now, Size size) {
  return {now.x + along(left.x - before.x, before.width - left.width, now.width - size.width),
          now.y + along(left.y - before.y, before.height - left.height, now.height - size.height)};
}

}  // namespace qn
