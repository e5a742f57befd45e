#pragma once

#include "engine/base/geometry.h"

namespace qn {

class Widget;

/// What the widget covers, relative to a frame: that does not change when both are moved.
Rect rectWithin(const Widget& frame, const Widget& widget);

/// As little as needed, so that it lies inside; what is larger begins where the room does.
Rect movedInto(const Rect& room, const Rect& own);

/// Where something belongs after the room around it has changed; `left` is where it was left, and `before` the room
/// then. It keeps its share of the way that is free: what touches an edge stays there, and what stands right of the
/// middle stays right of it. What stuck out of the room does so as far as before.
Point floatingPlace(const Rect& left, const Rect& before, const Rect& now, Size size);

/// What is around a window that floats, relative to its parent.
struct Surroundings {
  Size screen;
  Rect room;  // what columns, bars and chat leave free
  Rect chat;  // with the bars above it
};

/// As a window that floats was left by hand. All its places follow from that alone, so that it is back where it was as
/// soon as everything around it is.
struct LeftPlace {
  Rect window, room;
  Size screen;
  bool isOnChat = false;  // else it keeps off it

  /// In the room it keeps its share of the way; what reached below that keeps its distance from the lower edge.
  Point in(const Surroundings& now, Size size) const;
};

}  // namespace qn
