#include "modules/startup/placement.h"

#include <cmath>

namespace qn::startup {

namespace {
int between(int value, int low, int high) { return std::max(low, std::min(value, high)); }
}  // namespace

Size scaled(Size size, double density) {
  return {static_cast<int>(std::floor(size.width * density + 0.5)),
          static_cast<int>(std::floor(size.height * density + 0.5))};
}

Size defaultSize(const Display& display) {
  constexpr int kTitleBar = 40;  // of the desktop, at most
  Size size = scaled(kDefaultSize, display.density);
  if (display.isX11)
    size.height = std::min(size.height, display.size.height - scaled({0, kTitleBar}, display.density).height);
  return openedSize(display, size);
}

bool hasRoom(const Display& display) { return defaultSize(display) == scaled(kDefaultSize, display.density); }

Size minimumSize(const Display& display) { return display.isPhone ? Size{640, 360} : defaultSize(display); }

Size openedSize(const Display& display, Size wanted) {
  if (!display.isX11) return wanted;
  return {between(wanted.width, 1, display.size.width), between(wanted.height, 1, display.size.height)};
}

Point centered(const Display& display, Size window) {
  return {(display.size.width - window.width) / 2, (display.size.height - window.height) / 2};
}

Point openedPosition(const Display& display, Size window, Point wanted) {
  if (!display.isX11) return {std::max(wanted.x, 0), std::max(wanted.y, 0)};
  return {between(wanted.x, 0, std::max(display.size.width - window.width, 0)),
          between(wanted.y, 0, std::max(display.size.height - window.height, 0))};
}

}  // namespace qn::startup
