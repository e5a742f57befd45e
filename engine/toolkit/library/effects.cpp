/*
 * Runs fades and blinks as timed events on a widget. The pending events and the click connection
 * lie in fields of the widget itself, so starting an effect can find and end the one before. A
 * fade is a chain of single events, each scheduling the next, while a blink is one cycling event
 * with an optional second one that ends it.
 */
#include "engine/toolkit/library/effects.h"

#include <algorithm>

#include "engine/base/event_loop.h"

namespace qn {

namespace {

constexpr int kStep = 30;

// Running effects are stored in these fields of the widget.
const Name kFade("fadeEvent"), kBlink("blinkEvent"), kBlinkStop("blinkStopEvent"), kBlinkClick("blinkClick");

void endEvent(Widget& widget, Name field) {
  if (auto* event = dynamic_cast<Event*>(widget.field(field).object())) event->cancel();
  widget.setField(field, {});
}

void keepEvent(Widget& widget, Name field, const Ref<Event>& event) { widget.setField(field, Value(event.get())); }

// Time is counted in steps and not measured. With time 300 and elapsed 90, done is 0.3, which
// gives opacity 0.3 on the way in and 0.7 on the way out.
void fade(Widget& widget, bool isIn, int time, int elapsed) {
  const double done = time > 0 ? std::min(double(elapsed) / time, 1.0) : 1;
  cancelFade(widget);
  widget.change(&ComputedStyle::opacity, isIn ? done : 1 - done);
  if (done >= 1) return;
  keepEvent(widget, kFade,
            scheduleEvent(
                &widget, [&widget, isIn, time, elapsed] { fade(widget, isIn, time, elapsed + kStep); }, kStep));
}

void endBlink(Widget& widget) {
  endEvent(widget, kBlink);
  endEvent(widget, kBlinkStop);
  if (auto* click = dynamic_cast<Slot*>(widget.field(kBlinkClick).callable())) click->disconnect();
  widget.setField(kBlinkClick, {});
}

}  // namespace

void fadeIn(Widget& widget, int time) { fade(widget, true, time, 0); }

void fadeOut(Widget& widget, int time) {
  // It starts from the current opacity.
  const double gone = widget.looks().opacity > 0 ? 1 - std::min<double>(widget.looks().opacity, 1) : 1;
  // At opacity 0.4 and time 300, gone is 0.6, so the fade begins at elapsed 180 and takes only the
  // remaining 120.
  fade(widget, false, time, static_cast<int>(gone * time + 0.5));
}

void cancelFade(Widget& widget) { endEvent(widget, kFade); }

void startBlink(Widget& widget, int time, int interval) {
  endBlink(widget);
  keepEvent(widget, kBlink,
            cycleEvent(
                &widget, [&widget] { widget.setOn(!widget.isOn()); }, std::max(interval, 1)));
  if (time > 0)
    keepEvent(widget, kBlinkStop,
              scheduleEvent(
                  &widget, [&widget] { stopBlink(widget); }, time));
  const Ref<Slot> click = connect(&widget, widget.clicked, [](Widget& clicked, Point) { stopBlink(clicked); });
  widget.setField(kBlinkClick, Value(Ref<Callable>(click)));
}

void stopBlink(Widget& widget) {
  endBlink(widget);
  widget.setOn(false);
}

}  // namespace qn
