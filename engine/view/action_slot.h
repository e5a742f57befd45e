#pragma once

#include "engine/view/item_view.h"

namespace qn {

/// Shows the item of an action slot. What the slot does is kept by its owner, in fields of its own choice.
class ActionSlot : public ItemView {
  OBJECT(ActionSlot)
};

}  // namespace qn
