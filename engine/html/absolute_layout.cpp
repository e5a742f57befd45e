#include <algorithm>

#include "engine/html/page_layout.h"

// Absolutely positioned elements.

namespace qn {

namespace {

/// Whether it is the containing block of the absolute elements inside it. One that clips its content is too, since they
/// are its children and would be invisible outside it.
bool holdsAbsolute(const Widget& widget) {
  const BoxRules& rules = PageLayout::rules(widget);
  return rules.isAbsolute || rules.isRelative || widget.isClipping() || !widget.parent() ||
         !hasPageLayout(*widget.parent());
}

/// The static position of an element without insets in a flex container: 0 at the left or the top, 1 at the other end.
std::pair<double, double> flexAlignment(const BoxRules& box, const BoxRules& element) {
  const bool isReversed = box.isReversed, isUpward = box.isWrapReversed;
  double along = isReversed;
  if (box.along == FlexJustify::FlexEnd) along = !isReversed;
  if (box.along == FlexJustify::Start) along = 0;
  if (box.along == FlexJustify::End) along = 1;
  if (box.along == FlexJustify::Center || box.along == FlexJustify::Around || box.along == FlexJustify::Evenly)
    along = 0.5;
  const CrossAlign side = element.self.value_or(box.across);
  double across = isUpward;
  if (side == CrossAlign::FlexEnd) across = !isUpward;
  if (side == CrossAlign::Start) across = 0;
  if (side == CrossAlign::End) across = 1;
  if (side == CrossAlign::Center) across = 0.5;
  return box.isColumn ? std::pair(across, along) : std::pair(along, across);
}

/// Insets are measured from `area`. Without any, it goes into `room`, where normal flow would have put it.
void placeIn(Widget& child, const Rect& area, const Rect& room, std::pair<double, double> alignment) {
  const BoxRules& its = PageLayout::rules(child);
  const Borders& margin = child.margin();
  const int left = its.left ? its.left->of(area.width) : 0, right = its.right ? its.right->of(area.width) : 0;
  const int top = its.top ? its.top->of(area.height) : 0, bottom = its.bottom ? its.bottom->of(area.height) : 0;
  const int wide = area.width - left - right - margin.left - margin.right;
  const int high = area.height - top - bottom - margin.top - margin.bottom;
  int width = PageLayout::givenWidth(child, area.width);
  if (width < 0) width = its.left && its.right ? wide : PageLayout::fitWidth(child, std::max(wide, 0));
  width = PageLayout::boundWidth(child, width, area.width);
  const bool isStretched = its.top && its.bottom && PageLayout::givenHeight(child, area.height) < 0;
  const int height = isStretched ? PageLayout::heightAt(child, width, PageLayout::boundHeight(child, high, area.height))
                                 : PageLayout::heightIn(child, width, area.height);

  const int freeX = room.width - margin.left - margin.right - width;
  const int freeY = room.height - margin.top - margin.bottom - height;
  int x = its.left    ? area.x + left + margin.left
          : its.right ? area.right() - right - margin.right - width
                      : room.x + margin.left + static_cast<int>(alignment.first * freeX);
  int y = its.top      ? area.y + top + margin.top
          : its.bottom ? area.bottom() - bottom - margin.bottom - height
                       : room.y + margin.top + static_cast<int>(alignment.second * freeY);
  // Between two edges, margins of "auto" share what is free.
  if (its.left && its.right && its.isMarginAutoLeft) x += std::max(wide - width, 0) / (its.isMarginAutoRight ? 2 : 1);
  if (its.top && its.bottom && its.isMarginAutoTop) y += std::max(high - height, 0) / (its.isMarginAutoBottom ? 2 : 1);
  PageLayout::put(child, {x, y, width, height}, {});
  // Queued explicitly, since the layout pass skips the ancestors in between when they have not changed.
  if (!LayoutPass::isArranged(child)) LayoutPass::add(child);
}

/// Places the descendants whose containing block is `area`, which is given in the widget's coordinates.
void placeBelow(Widget& widget, Size size, const Rect& area) {
  const BoxRules& own = PageLayout::rules(widget);
  const bool isFlex = own.display == DisplayKind::Flex;
  const Borders& padding = widget.padding();
  Rect room{padding.left, padding.top, size.width - padding.left - padding.right,
            size.height - padding.top - padding.bottom};
  for (const Ref<Widget>& child : widget.children()) {
    if (PageLayout::isPlaced(*child)) {
      const Rect box = LayoutPass::box(*child);
      if (!isFlex) room.y = box.bottom() + child->margin().bottom;
      if (!child->children().empty() && hasPageLayout(*child) && !holdsAbsolute(*child))
        placeBelow(*child, box.size(), area.moved(Point() - box.position()));
    } else if (const BoxRules& its = PageLayout::rules(*child); its.isAbsolute && child->isShown()) {
      placeIn(*child, area, room, isFlex ? flexAlignment(own, its) : std::pair(0.0, 0.0));
    }
  }
}

}  // namespace

void PageLayout::placeAbsolute(Widget& widget, Size size) {
  if (!holdsAbsolute(widget)) return;
  const Borders& edge = widget.looks().borderWidth;
  placeBelow(widget, size,
             {edge.left, edge.top, size.width - edge.left - edge.right, size.height - edge.top - edge.bottom});
}

}  // namespace qn
