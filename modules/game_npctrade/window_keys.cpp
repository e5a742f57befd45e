/*
 * Gives the keyboard focus to the game's root panel when a window is pressed outside its text
 * fields. Gaining focus by mouse and a press inside both lead to the same check.
 */
#include "modules/game_npctrade/window_keys.h"

#include "engine/toolkit/input_router.h"
#include "engine/toolkit/text_edit.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_npctrade {

void leaveKeysToGame(Widget& window, const Widget* line) {
  const auto leave = [&window] {
    // Looks at what lies under the pointer, not at what has focus.
    const auto* pressed = enclosing<TextEdit>(InputRouter::widgetAt(window, InputRouter::the().pointer()));
    auto* screen = loaded<GameInterface>();
    if (!pressed && screen && screen->rootPanel().isShown()) screen->rootPanel().focus();
  };
  connect(&window, window.focusChanged, [leave](bool focused, FocusReason reason) {
    if (focused && reason == FocusReason::Mouse) leave();
  });
  connect(&window, window.mousePressed, [line, leave] {
    if (!line || !line->hasKeys()) leave();
  });
}

}  // namespace qn::game_npctrade
