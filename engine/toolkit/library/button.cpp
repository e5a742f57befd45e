/*
 * Lets a button widen for its text if growsWithText is on, and changes the pointer while it
 * hovers. Both a new text and a new width lead to makeRoom().
 */
#include "engine/toolkit/library/button.h"

#include "engine/toolkit/library/text_room.h"

namespace qn {

namespace {
constexpr int kClickSound = 2774;
constexpr int kBesideText = 14;  // both sides together
}  // namespace

Class& Button::type() {
  static Class c = Class::of<Button>("UIButton", Widget::type())
                       .property(
                           "growsWithText", [](Button& button) { return button.growsWithText_; },
                           [](Button& button, bool on) { button.growsWithText_ = on; });
  return c;
}

Button::Button() {
  setFocusable(false);
  setClickSound(kClickSound);
}

bool Button::onMouseRelease(Point, MouseButton) { return isPressed(); }

void Button::onGeometryChange(const Rect& now, const Rect& before) {
  // A mere move or a new height does not change the room for the text.
  if (now.width != before.width) makeRoom();
}

void Button::makeRoom() {
  if (growsWithText_) widenForText(*this, kBesideText);
}

void Button::onHoverChange(bool hovered) {
  // Restores without asking for the cursor choice, which may have changed since the cursor was
  // shown.
  if (!hovered)
    cursor_.restore();
  else if (cursorChoice().native || cursorChoice().animated)
    cursor_.show("hand", "pointerbutton");
}

}  // namespace qn
