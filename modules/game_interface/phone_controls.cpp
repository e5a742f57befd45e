// On a phone the columns and the chat keep clear of the joystick and the shortcuts in the lower corners.

#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_joystick/joystick.h"
#include "modules/game_shortcuts/shortcuts.h"

namespace qn {

namespace {

template <class Control>
Size sizeOf() {
  const Control* control = loaded<Control>();
  return control && control->panel() ? control->panel()->size() : Size{0, 0};
}

}  // namespace

void GameInterface::clearPhoneControls() {
  if (!isOnPhone()) return;
  Size left = sizeOf<Joystick>(), right = sizeOf<Shortcuts>();
  if (options().rightJoystick) std::swap(left, right);
  rootPanel().find("gameLeftPanel").setMargin(&Borders::bottom, left.height);
  rootPanel().find("gameRightPanel").setMargin(&Borders::bottom, right.height);
  if (!isFullView()) return;
  Rect chat = bottomPanel().rect();
  chat.x = left.width;
  chat.width = rootPanel().width() - left.width - right.width;
  bottomPanel().setRect(chat);
}

}  // namespace qn
