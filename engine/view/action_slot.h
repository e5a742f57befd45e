#pragma once

#include "engine/view/item_view.h"

namespace qn {

/// Shows the item of an action slot. What the slot does is kept by its owner, in fields of its own choice.
class ActionSlot : public ItemView {
  OBJECT(ActionSlot)
 public:
  /// How many of the item the player carries. Unlike a count it is no part of the item, and 1 is shown too.
  std::int64_t amount() const { return amount_; }
  void setAmount(std::int64_t amount);

 protected:
  std::string numberText() const override;

 private:
  std::int64_t amount_ = 0;
};

}  // namespace qn
