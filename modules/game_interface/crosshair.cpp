#include "modules/game_interface/crosshair.h"

#include "engine/toolkit/input_router.h"

namespace qn::game_interface {

bool Crosshair::show(Widget& grabber) {
  if (InputRouter::the().mouseGrabber()) return false;
  InputRouter::the().grabMouse(grabber);
  grabber_ = &grabber;
  cursor_.show("cross", "target");
  return true;
}

void Crosshair::hide() {
  const Ref<Widget> grabber = std::exchange(grabber_, nullptr);
  if (!grabber) return;
  cursor_.restore();
  InputRouter::the().releaseMouse(*grabber);
}

}  // namespace qn::game_interface
