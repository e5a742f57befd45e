#pragma once

#include "engine/base/geometry.h"

namespace qn {

/// A draggable widget that stays, while something is dragged out of it: a slot, the map. In others a few pixels are a
/// drag.
class DragSource {
 public:
  virtual ~DragSource() = default;
  /// Where the pointer may go before a press there becomes a drag.
  virtual Rect clickArea(Point pressed) const = 0;
};

}  // namespace qn
