#include "engine/toolkit/library/auto_press.h"

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"

namespace qn {

namespace {

struct Press {
  std::function<void(int)> action;
  int periodMs;
  std::int64_t start = 0;
  int count = 0;  // a new press ends what an earlier one repeats
};

void repeatIn(Widget& widget, const std::shared_ptr<Press>& press, int ms) {
  scheduleEvent(
      &widget,
      [&widget, press, count = press->count] {
        if (!widget.isPressed() || press->count != count) return;
        press->action(static_cast<int>(clockMillis() - press->start));
        repeatIn(widget, press, press->periodMs);
      },
      ms);
}

}  // namespace

void bindAutoPress(Widget& widget, std::function<void(int)> action, int delayMs, int periodMs, MouseButton button) {
  const auto press = std::make_shared<Press>(Press{std::move(action), std::max(periodMs, 1)});
  connect(&widget, widget.mousePressed, [=](Widget& pressed, Point, MouseButton with) {
    if (with != button) return false;
    press->start = clockMillis();
    ++press->count;
    repeatIn(pressed, press, delayMs);
    press->action(0);
    return true;
  });
  // Consume moves while the button is held, or they would drag the window behind it.
  connect(&widget, widget.mouseMoved, [&widget] { return widget.isPressed(); });
}

}  // namespace qn
