/*
 * A scroll area that works out its extent from the visible descendants and controls when its
 * vertical bar shows. While it is measured, a layout update refreshes the bars; otherwise only the
 * bar's visibility is checked again, against the range it has.
 */
#include "engine/html/scroll_container.h"

namespace qn {

namespace {

// Without a clip, descendants count even where they stick out of their parent. If a child ends at
// 100 and its own child at 150, 150 is seen, but only 100 if the first one clips there.
void addSeen(const Widget& in, std::optional<Rect> clip, Rect& seen) {
  for (const Ref<Widget>& child : in.children()) {
    if (!child->isShown()) continue;
    const Rect around = child->marginRect();
    seen = seen.united(clip ? clip->intersection(around) : around);
    if (child->children().empty()) continue;
    std::optional<Rect> inner = clip;
    if (child->isClipping()) {
      inner = clip ? clip->intersection(child->paddingRect()) : child->paddingRect();
      if (inner->isEmpty()) continue;
    }
    addSeen(*child, inner, seen);
  }
}

}  // namespace

Class& ScrollContainer::type() {
  static Class c =
      Class::of<ScrollContainer>("UIHTML", ScrollArea::type())
          .property(
              "measured", [](ScrollContainer& area) { return area.isMeasured_; }, &ScrollContainer::setMeasured);
  return c;
}

ScrollContainer::ScrollContainer() { setClipping(false); }

Rect ScrollContainer::contentRect() const {
  Rect seen;
  // No clip at the start: what lies beyond the container's own edge must count as well.
  addSeen(*this, std::nullopt, seen);
  return seen;
}

void ScrollContainer::onLayoutUpdate() {
  if (isMeasured_)
    updateScrollBars();
  else
    onVisibilityChange(isShown());  // its owner may have given the bar another range
}

void ScrollContainer::onOverflowChange(ScrollBar& bar, int overflow) {
  if (hidesBar_) bar.setVisible(isShown() && overflow > 0);
}

void ScrollContainer::onVisibilityChange(bool visible) {
  if (const Ref<ScrollBar> bar = verticalScrollBar())
    bar->setVisible(visible && (!hidesBar_ || bar->maximum() > bar->minimum()));
}

bool ScrollContainer::onMouseWheel(Point point, MouseWheel direction) {
  // The wheel is left unused unless the vertical bar is the only one.
  if (!verticalScrollBar() || horizontalScrollBar()) return false;
  return ScrollArea::onMouseWheel(point, direction);
}

}  // namespace qn
