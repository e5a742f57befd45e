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
  /// Consumes moves while it is pressed, or they would drag the window behind the box.
  bool onMouseMove(Point, Point) override { return isPressed(); }
  // It is as wide as its text at least.
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void onTextChange(const std::string&, const std::string&) override;
};

}  // namespace qn
