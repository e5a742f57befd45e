/*
 * Works out the window's size and place from the display's area and density. Sizes are limited on
 * X11 alone, where the title bar is first taken off the height; positions are limited everywhere.
 */
#include "modules/startup/placement.h"

#include <cmath>

namespace qn::startup {

namespace {
// If high lies below low, low wins.
int between(int value, int low, int high) { return std::max(low, std::min(value, high)); }

/// What a window can fill. X11 places it with its title bar, of which its size knows nothing.
Size roomOn(const Display& display) {
  constexpr int kTitleBar = 40;  // of the desktop, at most
  // The bar grows with the density: 80 pixels at a density of 2.
  const int bar = display.isX11 ? scaled({0, kTitleBar}, display.density).height : 0;
  return {display.area.width, display.area.height - bar};
}
}  // namespace

Size scaled(Size size, double density) {
  // Rounds halves up, so 2.5 becomes 3.
  return {static_cast<int>(std::floor(size.width * density + 0.5)),
          static_cast<int>(std::floor(size.height * density + 0.5))};
}

Size defaultSize(const Display& display) {
  const Size size = scaled(kDefaultSize, display.density), room = roomOn(display);
  return display.isX11 ? Size{std::min(size.width, room.width), std::min(size.height, room.height)} : size;
}

// The sizes differ only if defaultSize() had to cut one, so this is true wherever the display is
// not X11.
bool hasRoom(const Display& display) { return defaultSize(display) == scaled(kDefaultSize, display.density); }

Size minimumSize(const Display& display) { return display.isPhone ? Size{640, 360} : defaultSize(display); }

Size openedSize(const Display& display, Size wanted) {
  if (!display.isX11) return wanted;
  const Size least = minimumSize(display), room = roomOn(display);
  return {between(wanted.width, least.width, room.width), between(wanted.height, least.height, room.height)};
}

Point centered(const Display& display, Size window) {
  const Size room = roomOn(display);
  return display.area.position() + Point{(room.width - window.width) / 2, (room.height - window.height) / 2};
}

Point openedPosition(const Display& display, Size window, Point wanted) {
  const Size room = roomOn(display);
  const Point first = display.area.position();
  // A window larger than the room would turn the range round; the 0 pins it to the display's left
  // or top edge.
  return {between(wanted.x, first.x, first.x + std::max(room.width - window.width, 0)),
          between(wanted.y, first.y, first.y + std::max(room.height - window.height, 0))};
}

}  // namespace qn::startup
