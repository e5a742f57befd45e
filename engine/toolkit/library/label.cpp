/*
 * Sets up a left-aligned text that takes no focus, and forwards a value to a bar placed inside it.
 */
#include "engine/toolkit/library/label.h"

namespace qn {

Class& Label::type() {
  static Class c = Class::of<Label>("UILabel", Widget::type()).operation("setValue", &Label::setValue);
  return c;
}

Label::Label() {
  setPhantom(true);
  setFocusable(false);
  change(&ComputedStyle::textAlign, AlignLeft);
}

void Label::setValue(const Value& value) {
  if (Widget* bar = descendantById("valueBar")) bar->set("value", value);
}

}  // namespace qn
