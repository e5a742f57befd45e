#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/text_edit.h"

// The bars that follow a text and move it.

namespace qn {

namespace {
constexpr int kWheelPixels = 40;  // of a text without a bar
}

void TextEdit::followBarSoon(FollowedBar& side, const std::string& id) {
  // Deferred, since the layout may declare the bar after the edit.
  addEvent(this, [this, &side, id] { followBar(side, ScrollBar::beside(*this, id)); });
}

void TextEdit::followBar(FollowedBar& side, ScrollBar* bar) {
  if (side.bar.get() == bar) return;
  if (side.following) side.following->disconnect();
  side.bar = Weak<ScrollBar>(bar);
  if (!bar) return;
  side.following = connect(
      this, bar->valueChanged,
      [this, &side](std::int64_t value, double) {
        Point offset = scrollOffset();
        (side.isVertical ? offset.y : offset.x) = static_cast<int>(value);
        setScrollOffset(offset);
      },
      Order::First);
  updateScrollBars();
}

void TextEdit::updateScrollBars() {
  // Two edits that share a scroll bar could update each other for ever.
  constexpr int kDeepest = 8;
  static int depth = 0;
  if (depth == kDeepest) return;
  struct Nested {
    Nested() { ++depth; }
    ~Nested() { --depth; }
  } nested;
  // A bar whose range shrinks moves the text by itself.
  const Point range = scrollRange(), offset = scrollOffset();
  if (const Ref<ScrollBar> bar = verticalBar_.bar.get()) {
    bar->setRange(0, range.y);
    bar->setValue(offset.y);
  }
  if (const Ref<ScrollBar> bar = horizontalBar_.bar.get()) {
    bar->setRange(0, range.x);
    bar->setValue(offset.x);
  }
}

bool TextEdit::onMouseWheel(Point point, MouseWheel direction) {
  const bool isUp = direction == MouseWheel::Up;
  if (multiline_ && !verticalBar_.bar) {
    const Point before = scrollOffset();
    setScrollOffset({before.x, before.y + (isUp ? -kWheelPixels : kWheelPixels)});
    return scrollOffset() != before;
  }
  if (const Ref<ScrollBar> bar = verticalBar_.bar.get(); bar && multiline_)
    isUp ? bar->decrement() : bar->increment();
  else if (const Ref<ScrollBar> bar = horizontalBar_.bar.get())
    isUp ? bar->increment() : bar->decrement();
  else
    return TextView::onMouseWheel(point, direction);
  return true;
}

}  // namespace qn
