#include "modules/game_interface/crosshair.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_interface {

namespace {

/// The wheel is a key on the map only. Anywhere else he has scrolled a list to its end.
bool isListEnd(int key) {
  const auto* screen = loaded<GameInterface>();
  return isWheel(key) && screen && !screen->mapPanel().isHovered();
}

}  // namespace

bool Crosshair::show(Widget& grabber, std::function<void()> givenUp) {
  InputRouter& router = InputRouter::the();
  if (router.mouseGrabber()) return false;
  router.grabMouse(grabber);
  router.grabKeyboard(grabber);
  grabber_ = &grabber;
  handlers_ = make<Object>();
  connect(handlers_.get(), grabber.keyDown, [givenUp = std::move(givenUp)](int key, int modifiers) {
    const bool isEscape = key == KeyEscape && modifiers == 0;
    if (isEscape) givenUp();
    return isEscape || isListEnd(key);
  });
  // These go on to what is below, and the map marks the square.
  connect(handlers_.get(), grabber.mouseMoved, [] { return false; });
  connect(handlers_.get(), grabber.mouseWheeled, [] { return false; });
  cursor_.show("cross", "target");
  router.changeMouseMeaning();
  return true;
}

void Crosshair::hide() {
  const Ref<Widget> grabber = std::exchange(grabber_, nullptr);
  if (!grabber) return;
  std::exchange(handlers_, nullptr)->destroy();
  cursor_.restore();
  InputRouter::the().releaseKeyboard(*grabber);
  InputRouter::the().releaseMouse(*grabber);
}

bool Crosshair::isOnScrollBar(Point point) { return enclosing<ScrollBar>(InputRouter::widgetAt(root(), point)); }

}  // namespace qn::game_interface
