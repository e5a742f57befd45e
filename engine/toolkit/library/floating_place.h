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

}  // namespace qn
