#pragma once

#include "engine/base/geometry.h"

namespace qn {

class Widget;

/// What the widget covers, relative to a frame: that does not change when both are moved.
Rect rectWithin(const Widget& frame, const Widget& widget);

/// Where something that floats belongs after the room around it has changed; `left` is where the player left it, and
/// `before` the room then. It keeps its share of the way that is free: what touches an edge stays there, and what
/// stands right of the middle stays right of it. The old room gives the old place back.
Point floatingPlace(const Rect& left, const Rect& before, const Rect& now, Size size);

}  // namespace qn
