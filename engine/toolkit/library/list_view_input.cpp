/*
 * Turns mouse and key events into calls of select and into the signals for activation and menus. A
 * point is led to an item by indexAt; a press selects what it finds, and release and double click
 * then act only if they hit the selected item, so they rely on the press before them. A key
 * becomes a signed number of items in stepOf, which both key handlers ask, so that they claim the
 * same moving keys.
 */
#include <algorithm>

#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/scroll_bar.h"

// What the player does to a list.

namespace qn {

namespace {

bool isInSideWindow(const Widget& widget) {
  for (const Widget* around = widget.parent(); around; around = around->parent())
    if (around->classOf().isA(MiniWindow::type())) return true;
  return false;
}

}  // namespace

ListView::Index ListView::indexAt(Point point) const {
  const Widget* widget = viewport_ ? InputRouter::widgetAt(*viewport_.get(), point, true) : nullptr;
  return widget ? indexOf(*widget) : std::nullopt;
}

bool ListView::onMousePress(Point point, MouseButton button) {
  if (button != MouseButton::Left && button != MouseButton::Right) return false;
  const Index index = indexAt(point);
  if (!index) return false;
  select(index);
  return false;  // the row can still be clicked and dragged
}

bool ListView::onMouseRelease(Point point, MouseButton button) {
  // Two empty indexes are equal, so without the test of selected_ a release beside the rows would
  // pass while nothing is selected.
  if (button != MouseButton::Right || !selected_ || indexAt(point) != selected_ || menuRequested.isEmpty())
    return false;
  menuRequested(*this, point);
  return true;
}

bool ListView::onDoubleClick(Point point) {
  if (!selected_ || indexAt(point) != selected_ || activated.isEmpty()) return false;
  // Two quick clicks on a button in a row are two clicks.
  if (const Widget* widget = InputRouter::widgetAt(*this, point); widget && widget->classOf().isA(Button::type()))
    if (widget->parent() != viewport_.get()) return false;
  activated(*this, selectedKey());
  return true;
}

bool ListView::onMouseWheel(Point, MouseWheel direction) {
  const Ref<ScrollBar> bar = bar_.get();
  if (!bar || bar->maximum() <= 0) return false;
  direction == MouseWheel::Up ? bar->decrement() : bar->increment();
  return true;
}

std::int64_t ListView::stepOf(int key, int modifiers) const {
  if (modifiers || count() == 0 || !viewport_ || isInSideWindow(*this)) return 0;
  const auto line = static_cast<std::int64_t>(columns_), all = static_cast<std::int64_t>(count());
  // Only whole lines count: a viewport 100 high with lines of 20 has a page of 5 lines, which is
  // 20 items in 4 columns. The 1 keeps the page keys working when not even one line fits.
  const std::int64_t page = std::max(viewport_->height() / lineHeight(), 1) * line;
  switch (key) {
    case KeyLeft:
      return isGrid_ ? -1 : 0;
    case KeyRight:
      return isGrid_ ? 1 : 0;
    case KeyUp:
      return -line;
    case KeyDown:
      return line;
    case KeyPageUp:
      return -page;
    case KeyPageDown:
      return page;
    case KeyHome:
      return -all;
    case KeyEnd:
      return all;
    default:
      return 0;
  }
}

/// Consume the keys that move the selection, or they would also move the character.
bool ListView::onKeyDown(int key, int modifiers) { return stepOf(key, modifiers) != 0; }

bool ListView::onKeyPress(int key, int modifiers, int ticks) {
  if (key == KeyEnter && !modifiers && selected_ && !activated.isEmpty() && !isInSideWindow(*this)) {
    // With ticks above zero Enter is still consumed, but activates nothing.
    if (ticks == 0) activated(*this, selectedKey());
    return true;
  }
  const std::int64_t step = stepOf(key, modifiers);
  if (step == 0) return false;
  const auto last = static_cast<std::int64_t>(count()) - 1, line = static_cast<std::int64_t>(columns_);
  if (!selected_) {
    select(key == KeyEnd ? static_cast<std::size_t>(last) : 0);
    return true;
  }
  const auto from = static_cast<std::int64_t>(*selected_);
  const std::int64_t to = std::clamp<std::int64_t>(from + step, 0, last);
  // At the edge of a grid, up and down do not slide along the line.
  const bool slides = (key == KeyUp || key == KeyDown) && to / line == from / line;
  select(static_cast<std::size_t>(slides ? from : to));
  return true;
}

}  // namespace qn
