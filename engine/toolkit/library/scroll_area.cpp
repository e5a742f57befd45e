/*
 * Turns the values of up to two scroll bars into the offset at which children are shown, and the
 * room those children need into the bars' ranges. A Side holds what belongs to one direction, and
 * follow ties a bar to it. From then on the bar's valueChanged sets the offset, while each layout
 * update measures the content and passes the overflow to the bar. The wheel and ensureChildVisible
 * move only the bar and leave the offset to its signal, which keeps the two in step.
 */
#include "engine/toolkit/library/scroll_area.h"

#include <algorithm>

#include "engine/base/event_loop.h"

namespace qn {

Class& ScrollArea::type() {
  static Class c =
      Class::of<ScrollArea>("UIScrollArea", Widget::type())
          .property("verticalScrollBar", &ScrollArea::verticalScrollBar, &ScrollArea::setVerticalScrollBar)
          .property("horizontalScrollBar", &ScrollArea::horizontalScrollBar, &ScrollArea::setHorizontalScrollBar)
          // As layouts name them.
          .property(
              "verticalScrollbar",
              [](ScrollArea& area) { return area.vertical_.bar ? area.vertical_.bar->id() : std::string(); },
              [](ScrollArea& area, const std::string& id) { area.followSoon(area.vertical_, id); })
          .property(
              "horizontalScrollbar",
              [](ScrollArea& area) { return area.horizontal_.bar ? area.horizontal_.bar->id() : std::string(); },
              [](ScrollArea& area, const std::string& id) { area.followSoon(area.horizontal_, id); })
          .property(
              "inverted", [](ScrollArea& area) { return area.isInverted_; }, &ScrollArea::setInverted)
          .property(
              "invertedScroll", [](ScrollArea& area) { return area.isInverted_; }, &ScrollArea::setInverted)
          .property(
              "alwaysScrollMaximum", [](ScrollArea& area) { return area.alwaysMaximum_; },
              &ScrollArea::setAlwaysScrollMaximum)
          .operation("updateScrollBars", &ScrollArea::updateScrollBars)
          .operation("onScrollWidthChange", [](ScrollArea& area) { area.keepAtEnd(area.horizontal_); })
          .operation("onScrollHeightChange", [](ScrollArea& area) { area.keepAtEnd(area.vertical_); })
          .operation("ensureChildVisible", &ScrollArea::ensureChildVisible)
          .signal(&ScrollArea::scrolled);
  return c;
}

ScrollArea::ScrollArea() { setClipping(true); }

bool ScrollArea::scrolls(const Widget& inside) {
  for (const Widget* around = inside.parent(); around; around = around->parent()) {
    const auto* area = dynamic_cast<const ScrollArea*>(around);
    const ScrollBar* bar = area ? area->verticalScrollBar() : nullptr;
    // A bar with an empty range does not count, since its page has nothing to scroll.
    if (bar && bar->maximum() > bar->minimum()) return true;
  }
  return false;
}

void ScrollArea::followSoon(Side& side, const std::string& id) {
  // Deferred, since the layout may declare the bar after this widget.
  addEvent(this, [this, &side, id] { follow(side, ScrollBar::beside(*this, id)); });
}

void ScrollArea::follow(Side& side, ScrollBar* bar) {
  if (side.bar.get() == bar) return;
  // Otherwise the former bar would go on moving the offset.
  if (side.following) side.following->disconnect();
  side.bar = Weak<ScrollBar>(bar);
  // No real overflow is negative, so the next update counts as a change even when it finds 0.
  side.overflow = -1;
  if (!bar) return;
  side.following = connect(this, bar->valueChanged, [this, &side](std::int64_t value, double) {
    // Starts from the present offset and replaces one coordinate, so that the other bar's
    // scrolling is kept.
    Point offset = virtualOffset();
    (side.isVertical ? offset.y : offset.x) = static_cast<int>(value);
    setVirtualOffset(offset);
    scrolled(*this, offset);
  });
  updateScrollBars();
  // A child asked for while there was no bar is shown now, after the bar has got a range to move
  // in. It is taken out first, so this happens once.
  if (const Ref<Widget> child = std::exchange(sought_, {}).get()) ensureChildVisible(child.get());
}

void ScrollArea::scrollToTop() {
  if (ScrollBar* bar = verticalScrollBar()) bar->setValue(bar->minimum());
}

void ScrollArea::setInverted(bool on) {
  isInverted_ = on;
  updateScrollBars();
}

void ScrollArea::updateScrollBars() {
  if (!vertical_.bar && !horizontal_.bar) return;
  // The children's places already have the offset taken off. Adding it again measures them as if
  // unscrolled, or the range would shrink while scrolling: in a room of 100, content of 300
  // scrolled by 50 lies from -50 to 250, is moved back to 0 to 300, and overflows by 200.
  const Rect room = paddingRect(), content = contentRect().moved(virtualOffset());
  // What lies before the first child, such as its margin, is content too.
  const int below = content.isEmpty() ? 0 : content.bottom() - room.bottom();
  const int beyond = content.isEmpty() ? 0 : content.right() - room.right();
  const int above = content.isEmpty() ? 0 : room.y - content.y;
  const int ahead = content.isEmpty() ? 0 : room.x - content.x;
  update(vertical_, std::max(isInverted_ ? std::max(above, below) : below, 0));
  update(horizontal_, std::max(isInverted_ ? std::max(ahead, beyond) : beyond, 0));
}

void ScrollArea::update(Side& side, int overflow) {
  const Ref<ScrollBar> bar = side.bar.get();
  if (!bar) return;
  const bool isChanged = std::exchange(side.overflow, overflow) != overflow;
  // Set even when the overflow is the same, because setInverted may have turned the range round:
  // an overflow of 200 gives 0 to 200, or -200 to 0 when inverted.
  bar->setRange(isInverted_ ? -overflow : 0, isInverted_ ? 0 : overflow);
  if (isChanged) keepAtEnd(side);
  if (isChanged) onOverflowChange(*bar, overflow);
}

void ScrollArea::keepAtEnd(const Side& side) {
  if (const Ref<ScrollBar> bar = side.bar.get(); bar && alwaysMaximum_) bar->setValue(bar->maximum());
}

bool ScrollArea::onMouseWheel(Point, MouseWheel direction) {
  const Ref<ScrollBar> bar = vertical_.bar ? vertical_.bar.get() : horizontal_.bar.get();
  if (!bar) return true;
  if (!bar->isOn()) return false;
  // A list without a vertical bar moves to its end when the wheel turns up.
  const bool isForward = (direction == MouseWheel::Up) == !vertical_.bar;
  // At the end of the range the turn is not consumed.
  if (isForward ? bar->value() >= bar->maximum() : bar->value() <= bar->minimum()) return false;
  isForward ? bar->increment() : bar->decrement();
  return true;
}

void ScrollArea::ensureChildVisible(Widget* child) {
  const Ref<ScrollBar> bar = vertical_.bar ? vertical_.bar.get() : horizontal_.bar.get();
  if (!child) return;
  if (!bar) {
    sought_ = Weak<Widget>(child);
    return;
  }
  const Rect room = paddingRect(), place = child->rect();
  const int before = vertical_.bar ? room.y - place.y : room.x - place.x;
  const int behind = vertical_.bar ? place.bottom() - room.bottom() : place.right() - room.right();
  // In a room from 0 to 100, a child from 120 to 140 moves the bar on by 40, and one from -30 to
  // -10 moves it back by 30. If a child sticks out on both sides, the difference counts.
  if (before > 0 || behind > 0) bar->increment(std::max(behind, 0) - std::max(before, 0));
}

void ScrollArea::onChildFocusChange(Widget* now, Widget*, FocusReason reason) {
  // A pressed button inside the child must stay under the mouse, or its click is lost.
  const bool isClicked = reason == FocusReason::Mouse && now && now->isPressed();
  if (isClicked || reason == FocusReason::Keyboard) ensureChildVisible(now);
}

}  // namespace qn
