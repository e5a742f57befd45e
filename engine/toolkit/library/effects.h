#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

// Fading and blinking. A widget has at most one fade and one blink; a new one replaces the old, and both end with the
// widget. Times are in milliseconds.

/// From fully transparent to fully opaque.
void fadeIn(Widget& widget, int time = 300);
/// From its present opacity to fully transparent. It stays shown.
void fadeOut(Widget& widget, int time = 300);
/// It stays as transparent as it is.
void cancelFade(Widget& widget);

/// Switches it on and off until the time has passed (0: without end), or until it is clicked. It ends off.
void startBlink(Widget& widget, int time = 0, int interval = 500);
void stopBlink(Widget& widget);

}  // namespace qn
