#pragma once

#include "engine/toolkit/widget.h"
#include "modules/dev_qnui/qnml.h"

namespace qn::dev_qnui {

/// Puts a box on a widget, or hides it without one.
void moveBoxTo(Widget& box, const Widget* widget);

/// What the editor draws over the stage: the boxes around the selected and the hovered widget, the handle that resizes,
/// and the guides. All lie in one layer that lets the mouse through.
class Marks {
 public:
  static constexpr int kHandleSize = 10;

  void showSelection(const Widget* selected, bool withHandle);
  void showHover(const Widget* hovered);
  /// The parent's area, and the siblings that the node's anchors name. None without a widget.
  void drawGuides(const Widget* selected, const MarkupNode* node);
  /// None until something was marked.
  Widget* layer() const { return layer_.get(); }

 private:
  Widget& part(std::string_view id);

  Weak<Widget> layer_;
};

}  // namespace qn::dev_qnui
