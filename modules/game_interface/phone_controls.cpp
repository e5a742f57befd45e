// On a phone the columns and the chat keep clear of the joystick and the shortcuts in the lower corners.

#include "engine/toolkit/library/mini_window_container.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

void GameInterface::clearPhoneControls() {
  if (!isOnPhone()) return;
  const auto sizeOf = [this](const char* id) {
    const Weak<Widget> control = phoneControls.find(id).value_or(nullptr);
    return control ? control->size() : Size{0, 0};
  };
  Size left = sizeOf("joystick"), right = sizeOf("shortcuts");
  if (options().rightJoystick) std::swap(left, right);
  for (const auto& [id, control] : {std::pair{"gameLeftPanel", left}, {"gameRightPanel", right}}) {
    auto& column = rootPanel().find<MiniWindowContainer>(id);
    column.setMargin(&Borders::bottom, control.height);
    column.orderSoon();
  }
  if (!isFullView()) return;
  Rect chat = bottomPanel().rect();
  chat.x = left.width;
  chat.y = rootPanel().rect().bottom() - chat.height;
  chat.width = rootPanel().width() - left.width - right.width;
  bottomPanel().setRect(chat);
}

}  // namespace qn
