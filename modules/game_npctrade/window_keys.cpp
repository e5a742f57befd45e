#include "modules/game_npctrade/window_keys.h"

#include "engine/toolkit/input_router.h"
#include "engine/toolkit/text_edit.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_npctrade {

void leaveKeysToGame(Widget& window, FocusReason reason) {
  const Widget* writes = &window;
  if (reason == FocusReason::Mouse) {
    writes = InputRouter::widgetAt(window, InputRouter::the().pointer());
    while (writes && !dynamic_cast<const TextEdit*>(writes)) writes = writes->parent();
  } else {  // such as the end of a notice: he writes on
    while (writes->focusedChild()) writes = writes->focusedChild();
    if (!dynamic_cast<const TextEdit*>(writes) || writes->text().empty()) writes = nullptr;
  }
  auto* screen = loaded<GameInterface>();
  if (!writes && screen && screen->rootPanel().isShown()) screen->rootPanel().focus();
}

}  // namespace qn::game_npctrade
