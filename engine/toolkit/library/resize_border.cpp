#include "engine/toolkit/library/resize_border.h"

#include <algorithm>

#include "engine/toolkit/in_reach.h"
#include "engine/toolkit/library/effects.h"

namespace qn {

Class& ResizeBorder::type() {
  static Class c = Class::of<ResizeBorder>("UIResizeBorder", Widget::type())
                       .property("minimum", &ResizeBorder::minimum, &ResizeBorder::setMinimum)
                       .property("maximum", &ResizeBorder::maximum, &ResizeBorder::setMaximum)
                       .property("parentSize", &ResizeBorder::parentSize, &ResizeBorder::setParentSize)
                       .property("vertical", &ResizeBorder::isLevel)
                       .operation("checkBoundary", &ResizeBorder::checkBounds);
  return c;
}

ResizeBorder::ResizeBorder() { setFocusable(false); }

void ResizeBorder::setMinimum(int size) {
  minimum_ = inReach(size);
  checkBounds();
}

void ResizeBorder::setMaximum(int size) {
  maximum_ = inReach(size);
  checkBounds();
}

int ResizeBorder::parentSize() const {
  const bool level = isLevel();  // first, since it may run handlers that take the border away
  return !parent() ? 0 : level ? parent()->height() : parent()->width();
}

void ResizeBorder::setParentSize(int size) {
  const Name resize = isLevel() ? "setHeight" : "setWidth";
  if (!parent()) return;
  // By name: a window may have more to do when its height changes.
  parent()->call(resize, List{size});
  checkBounds();
}

void ResizeBorder::checkBounds(std::optional<int> size) {
  const bool isFixed = minimum_ == maximum_ && size.value_or(parentSize()) == maximum_;
  // Only on a change, so that a border hidden for another reason, such as a minimised window, stays hidden.
  if (std::exchange(isFixed_, isFixed) != isFixed) setVisible(!isFixed);
}

void ResizeBorder::onVisibilityChange(bool visible) {
  if (visible && minimum_ == maximum_) {
    isFixed_ = true;
    hide();
  }
}

void ResizeBorder::onHoverChange(bool hovered) {
  if (!hovered) {
    if (!isPressed()) leave();
    return;
  }
  if (cursor_.isShown()) return;
  cursor_.showForHandle(isLevel());
  if (cursor_.isShown()) fadeIn(*this);
}

void ResizeBorder::leave() {
  if (!cursor_.isShown()) return;
  cursor_.restore();
  fadeOut(*this);
}

bool ResizeBorder::onMousePress(Point point, MouseButton button) {
  way_ = {};
  sizeWhenPressed_ = parentSize();
  return Widget::onMousePress(point, button);
}

/// The border may not follow the mouse: in a full column, a window can grow upwards.
bool ResizeBorder::onMouseMove(Point, Point moved) {
  if (!isPressed() || !parent()) return false;
  way_ = way_ + moved;
  const int way = isLevel() ? way_.y : way_.x;
  const bool isAtStart = isLevel() ? hasAnchor(AnchorEdge::Top) && !hasAnchor(AnchorEdge::Bottom)
                                   : hasAnchor(AnchorEdge::Left) && !hasAnchor(AnchorEdge::Right);
  const int wanted = sizeWhenPressed_ + (isAtStart ? -way : way);
  setParentSize(std::min(std::max(wanted, minimum_), maximum_));
  return true;
}

bool ResizeBorder::onMouseRelease(Point, MouseButton) {
  if (!isHovered()) leave();
  return false;
}

}  // namespace qn
