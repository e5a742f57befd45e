/*
 * Forwards a window's key signals to another widget and returns that widget's answer, so the
 * sender learns whether the key was used.
 */
#include "modules/game_interface/passed_keys.h"

namespace qn::game_interface {

void passKeysOn(Widget& window, Widget& heard) {
  // The handlers share this reference, so the listening widget stays valid while they are
  // connected.
  const Ref<Widget> to(&heard);
  // Copied once, here; a later change of the delay is not followed.
  window.setKeyRepeatDelay(heard.keyRepeatDelay());
  connect(&window, window.keyDown, [to](int key, int modifiers) { return to->keyDown(*to, key, modifiers); });
  connect(&window, window.keyPressed,
          [to](int key, int modifiers, int ticks) { return to->keyPressed(*to, key, modifiers, ticks); });
  connect(&window, window.keyUp, [to](int key, int modifiers) { return to->keyUp(*to, key, modifiers); });
}

}  // namespace qn::game_interface
