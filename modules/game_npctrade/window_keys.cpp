#include "modules/game_npctrade/window_keys.h"

#include "engine/toolkit/input_router.h"
#include "engine/toolkit/text_edit.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_npctrade {

void leaveKeysToGame(Widget& window) {
  const Widget* pointed = InputRouter::widgetAt(window, InputRouter::the().pointer());
  while (pointed && !dynamic_cast<const TextEdit*>(pointed)) pointed = pointed->parent();
  auto* screen = loaded<GameInterface>();
  if (!pointed && screen && screen->rootPanel().isShown()) screen->rootPanel().focus();
}

}  // namespace qn::game_npctrade
