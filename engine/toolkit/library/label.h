#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// A text that the mouse passes through.
class Label : public Widget {
  OBJECT(Label)
 public:
  Label();
  /// Passes it to the bar that stands in the label under the id "valueBar", if there is one.
  void setValue(const Value& value);
};

}  // namespace qn
