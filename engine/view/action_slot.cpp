#include "engine/view/action_slot.h"

namespace qn {

Class& ActionSlot::type() {
  static Class c = Class::of<ActionSlot>("UIActionSlot", ItemView::type());
  return c;
}

}  // namespace qn
