#include "modules/game_interface/crosshair.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"

namespace qn::game_interface {

bool Crosshair::show(Widget& grabber, std::function<void()> givenUp) {
  InputRouter& router = InputRouter::the();
  if (router.mouseGrabber()) return false;
  router.grabMouse(grabber);
  router.grabKeyboard(grabber);
  grabber_ = &grabber;
  escape_ = connect(nullptr, grabber.keyDown, [givenUp = std::move(givenUp)](int key, int modifiers) {
    const bool isEscape = key == KeyEscape && modifiers == 0;
    if (isEscape) givenUp();
    return isEscape;
  });
  cursor_.show("cross", "target");
  router.changeMouseMeaning();
  return true;
}

void Crosshair::hide() {
  const Ref<Widget> grabber = std::exchange(grabber_, nullptr);
  if (!grabber) return;
  std::exchange(escape_, nullptr)->disconnect();
  cursor_.restore();
  InputRouter::the().releaseKeyboard(*grabber);
  InputRouter::the().releaseMouse(*grabber);
}

}  // namespace qn::game_interface
