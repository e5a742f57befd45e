/*
 * Flips its mark on a click and has widenForText look at its width again whenever its text or size
 * changes.
 */
#include "engine/toolkit/library/check_box.h"

#include "engine/toolkit/library/text_room.h"

namespace qn {

Class& CheckBox::type() {
  static Class c = Class::of<CheckBox>("UICheckBox", Widget::type());
  return c;
}

CheckBox::CheckBox() {
  setFocusable(false);
  change(&ComputedStyle::textAlign, AlignLeft);
}

void CheckBox::onGeometryChange(const Rect& now, const Rect& before) {
  // A mere move leaves the room for the text as it was.
  if (now.size() != before.size()) widenForText(*this, 0);
}

void CheckBox::onTextChange(const std::string&, const std::string&) { widenForText(*this, 0); }

bool CheckBox::onClick(Point) {
  setChecked(!isChecked());
  return false;
}

}  // namespace qn
