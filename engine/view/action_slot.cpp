/*
 * Keeps the carried amount of a slot's item, repaints only when it changes, and shows it in place
 * of the item's number while above 0.
 */
#include "engine/view/action_slot.h"

namespace qn {

Class& ActionSlot::type() {
  static Class c = Class::of<ActionSlot>("UIActionSlot", ItemView::type())
                       .property("amount", &ActionSlot::amount, &ActionSlot::setAmount);
  return c;
}

void ActionSlot::setAmount(std::int64_t amount) {
  if (std::exchange(amount_, amount) != amount) repaint();
}

std::string ActionSlot::numberText() const { return amount_ > 0 ? std::to_string(amount_) : ItemView::numberText(); }

}  // namespace qn
