#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// A mark that every click sets or clears; checkChanged tells.
class CheckBox : public Widget {
  OBJECT(CheckBox)
 public:
  CheckBox();

 protected:
  bool onClick(Point point) override;
  /// A hand that moves while it clicks does not mean the window behind the box.
  bool onMouseMove(Point, Point) override { return isPressed(); }
};

}  // namespace qn
