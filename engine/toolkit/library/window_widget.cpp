#include "engine/toolkit/library/window_widget.h"

#include <algorithm>

#include "engine/graphics/keys.h"

namespace qn {

namespace {
/// Inside the room or, when it is the longer of the two, covering it: so each of its ends can be pulled into sight.
int keptIn(int start, int length, int roomStart, int roomLength) {
  const int atEnd = roomStart + roomLength - length;
  return std::clamp(start, std::min(roomStart, atEnd), std::max(roomStart, atEnd));
}
}  // namespace

Class& WindowWidget::type() {
  static Class c = Class::of<WindowWidget>("UIWindow", Widget::type())
                       .property("hotkeyBlock", &WindowWidget::hotkeyBlock, &WindowWidget::setHotkeyBlock)
                       .signal(&WindowWidget::enterPressed)
                       .signal(&WindowWidget::escapePressed);
  return c;
}

WindowWidget::WindowWidget() {
  setDraggable(true);
  setAutoFocus(AutoFocus::First);
  change(&ComputedStyle::textAlign, AlignTop | AlignHorizontalCenter);
  connect(this, root().geometryChanged, [this, leftAt = Point(), movedInTo = Point()]() mutable {
    if (leftAt != movedInTo && position() == movedInTo) setPosition(leftAt);  // there may be room again
    leftAt = position();
    stayInReach();
    movedInTo = position();
  });
}

/// Where the player left it may be outside once the client's window is smaller.
void WindowWidget::stayInReach() {
  using enum AnchorEdge;
  const auto isAnchored = [this](AnchorEdge edge) { return hasAnchor(edge); };
  const auto edges = {Top, Bottom, Left, Right, VerticalCenter, HorizontalCenter};
  if (parent() && !parent()->layout() && std::ranges::none_of(edges, isAnchored)) keepInsideParent();
}

bool WindowWidget::onKeyPress(int key, int modifiers, int ticks) {
  if (ticks > 0 || modifiers != NoModifier) return false;
  if (key == KeyEnter) enterPressed(*this);
  if (key == KeyEscape) escapePressed(*this);
  return false;
}

void WindowWidget::onFocusChange(bool focused, FocusReason) {
  if (focused) raise();
}

bool WindowWidget::onDragEnter(Point point) {
  removeAnchors();
  grip_ = point - position();
  return true;
}

void WindowWidget::onDragMove(Point point, Point) {
  const Rect own = rect();
  const Point wanted = point - grip_;
  if (!parent()) return setPosition(wanted);
  const Rect room = parent()->rect();
  setPosition({keptIn(wanted.x, own.width, room.x, room.width), keptIn(wanted.y, own.height, room.y, room.height)});
}

void WindowWidget::onDestroy() {
  const Value given = std::exchange(hotkeyBlock_, Value(false));
  try {
    const Value block = given.plain();
    if (Object* object = block.object())
      object->call("release");
    else if (Callable* release = block.record().get("release").callable())
      release->call({});
  } catch (const std::exception& failure) {
    reportFailure("hotkeyBlock", failure);
  }
}

}  // namespace qn
