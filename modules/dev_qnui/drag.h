#pragma once

#include "engine/toolkit/widget.h"
#include "modules/dev_qnui/qnml.h"

namespace qn::dev_qnui {

/// A widget of the stage that follows the mouse: by its size, or by the margins of the edges that its file anchors.
class Drag {
 public:
  /// None without a widget.
  static std::optional<Drag> begin(Widget* widget, const MarkupNode* node, Point start, bool isResize);

  void update(Point position);
  bool hasMoved() const { return hasMoved_ && widget_; }
  bool isResize() const { return isResize_; }
  /// The lines that would keep it as it is now. None when it was moved and has no anchor.
  Properties result() const;

 private:
  Weak<Widget> widget_;
  Point start_;
  Borders margin_;
  Size size_;
  std::vector<std::string> anchors_;  // "left", "fill"
  bool isResize_ = false, hasSizeLine_ = false, hasMoved_ = false;
};

}  // namespace qn::dev_qnui
