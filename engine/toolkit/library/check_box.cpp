#include "engine/toolkit/library/check_box.h"

namespace qn {

Class& CheckBox::type() {
  static Class c = Class::of<CheckBox>("UICheckBox", Widget::type());
  return c;
}

CheckBox::CheckBox() {
  setFocusable(false);
  change(&Looks::textAlign, AlignLeft);
}

bool CheckBox::onClick(Point) {
  setChecked(!isChecked());
  return false;
}

}  // namespace qn
