#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// Shows the item of an action slot. What the slot does is kept by its owner, in fields of its own choice.
class ActionSlot : public Widget {
  OBJECT(ActionSlot)
};

}  // namespace qn
