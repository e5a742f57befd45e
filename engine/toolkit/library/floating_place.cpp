#include "engine/toolkit/library/floating_place.h"

#include <algorithm>
#include <cmath>

#include "engine/toolkit/widget.h"

namespace qn {

namespace {
/// On one axis, from the start of the room; `free` is the way that the window has there.
int along(int left, int free, int freeNow) {
  const int way = std::clamp(left, 0, std::max(free, 0));
  const double share = free > 0 ? static_cast<double>(way) / free : 0;
  return static_cast<int>(std::lround(std::max(freeNow, 0) * share)) + left - way;
}

/// What the room leaves at one side of the character, who stands in its middle.
Rect besideCharacter(const Rect& room, bool isRight) {
  constexpr int kSquaresAcross = 18;  // about as many as the map shows, and he takes one
  const int width = room.width * (kSquaresAcross - 1) / (2 * kSquaresAcross);
  return {isRight ? room.right() - width : room.x, room.y, width, room.height};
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

Point LeftPlace::in(const Surroundings& now, Size size) const {
  Rect frame = room, frameNow = now.room;
  for (const bool isRight : {false, true}) {
    const Rect side = besideCharacter(room, isRight), sideNow = besideCharacter(now.room, isRight);
    const bool isBeside = window.x >= side.x && window.right() <= side.right();
    if (isBeside && window.width <= sideNow.width) frame = side, frameNow = sideNow;
  }
  const Point place = floatingPlace(window, frame, frameNow, window.size());
  Rect own{place.x, place.y, size.width, window.height};
  if (window.bottom() > room.bottom()) own.y = window.y + now.screen.height - screen.height;
  if (!isOnChat && own.intersects(now.chat)) own.y = movedInto(now.room, own).y;
  // One that is folded stands where it will open.
  own.height = std::max(size.height, window.height);
  return movedInto({0, 0, now.screen.width, now.screen.height}, own).position();
}

}  // namespace qn
