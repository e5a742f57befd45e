#include "engine/toolkit/library/button.h"

namespace qn {

namespace {
constexpr int kClickSound = 2774;
}

Class& Button::type() {
  static Class c = Class::of<Button>("UIButton", Widget::type());
  return c;
}

Button::Button() {
  setFocusable(false);
  setClickSound(kClickSound);
}

bool Button::onMouseRelease(Point, MouseButton) { return isPressed(); }

void Button::onHoverChange(bool hovered) {
  if (!hovered)
    cursor_.restore();
  else if (cursorChoice().native || cursorChoice().animated)
    cursor_.show("hand", "pointerbutton");
}

}  // namespace qn
