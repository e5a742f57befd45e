/*
 * Describes the slot as UIActionSlot, a Widget without properties of its own.
 */
#include "engine/toolkit/library/action_slot.h"

namespace qn {

Class& ActionSlot::type() {
  static Class c = Class::of<ActionSlot>("UIActionSlot", Widget::type());
  return c;
}

}  // namespace qn
