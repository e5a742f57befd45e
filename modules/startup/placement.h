#pragma once

#include "engine/base/geometry.h"

namespace qn::startup {

// Where the window opens, in the system's measure.

inline constexpr Size kDefaultSize{1020, 644};  // in units of layouts

struct Display {
  Rect area;
  double density = 1;
  bool isX11 = false;
  bool isPhone = false;
};

/// A size of an older version, kept in logical pixels.
Size scaled(Size size, double density);
/// Of a window that was never open: with room for the first windows, whatever the desktop's scale.
Size defaultSize(const Display& display);
/// Whether the display has so much. Else the first window is maximized.
bool hasRoom(const Display& display);
Size minimumSize(const Display& display);
/// The wanted size, but on a display that is measured in the same pixels no larger than that, and no smaller than the
/// minimum.
Size openedSize(const Display& display, Size wanted);
Point centered(const Display& display, Size window);
/// The wanted position, but with the whole window on the display.
Point openedPosition(const Display& display, Size window, Point wanted);

}  // namespace qn::startup
