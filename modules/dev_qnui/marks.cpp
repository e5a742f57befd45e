/*
 * Draws the editor's boxes and guides as children of one layer, which part creates when it is
 * first needed or has gone. A call that only hides something returns early when there is no layer,
 * so nothing is created just to be hidden.
 */
#include "modules/dev_qnui/marks.h"

namespace qn::dev_qnui {

namespace {

/// None for the parent, which has a guide of its own.
const Widget* anchorTarget(const Widget& widget, std::string_view name) {
  // The widget must have a parent; drawGuides checks that first.
  const Widget& parent = *widget.parent();
  if (name == "parent") return nullptr;
  if (name != "prev" && name != "next") return parent.childById(name);
  // For the first child "prev" gives 0 - 1, which wraps to the largest size_t and fails the check
  // below, just as "next" of the last child does.
  const std::size_t position = name == "prev" ? parent.childPosition(&widget) - 1 : parent.childPosition(&widget) + 1;
  return position < parent.children().size() ? parent.children()[position].get() : nullptr;
}

}  // namespace

void moveBoxTo(Widget& box, const Widget* widget) {
  box.setVisible(widget);
  if (widget) box.setRect(widget->rect());
}

Widget& Marks::part(std::string_view id) {
  if (!layer_) layer_ = Widget::createNeeded("QnuiMarks", &root());
  return layer_->find(id);
}

void Marks::showSelection(const Widget* selected, bool withHandle) {
  if (!selected && !layer_) return;
  moveBoxTo(part("selectionBox"), selected);
  part("resizeHandle").setVisible(selected && withHandle);
}

void Marks::showHover(const Widget* hovered) {
  if (hovered || layer_) moveBoxTo(part("hoverBox"), hovered);
}

void Marks::drawGuides(const Widget* selected, const MarkupNode* node) {
  if (!selected && !layer_) return;
  Widget& guides = part("guides");
  // Cleared before the next check, so the old guides also vanish when nothing is selected.
  guides.destroyChildren();
  if (!selected || !selected->parent()) return;
  const auto add = [&](const char* style, const Rect& rect) { Widget::createNeeded(style, &guides)->setRect(rect); };
  const Rect area = selected->parent()->paddingRect();
  add("QnuiParentGuide", area);
  add("QnuiCenterGuide", {area.x, area.center().y, area.width, 1});
  add("QnuiCenterGuide", {area.center().x, area.y, 1, area.height});
  for (const MarkupNode* property : node ? properties(*node) : Nodes()) {
    if (!property->tag.starts_with("anchors.") || property->value.empty()) continue;
    // "prev.bottom" is cut at the dot and gives "prev". A name that no sibling has draws nothing.
    const Widget* target = anchorTarget(*selected, split(property->value, '.')[0]);
    if (target && target != selected) add("QnuiAnchorGuide", target->rect());
  }
}

}  // namespace qn::dev_qnui
