#pragma once

#include <functional>

#include "engine/toolkit/widget.h"

namespace qn {

/// Runs the action when the mouse button goes down on the widget, once more after the delay, and then at every period
/// for as long as the button is held, also outside the widget. The action hears for how many milliseconds it is held.
void bindAutoPress(Widget& widget, std::function<void(int heldMs)> action, int delayMs, int periodMs = 30,
                   MouseButton button = MouseButton::Left);

}  // namespace qn
