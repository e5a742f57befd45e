#pragma once

#include "engine/toolkit/text_edit.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_console {

/// A click on a column, a bar or a mini window, or the end of a dialog, leaves the focus on a widget that needs no
/// keys. This returns it to the chat's input from now on, or to its panel while that is hidden.
void keepKeysInChat(Object* owner, GameInterface& screen, Widget& input);

/// What the player presses in this line of another window, and it does not use itself, is heard by the game screen.
void passKeysOn(TextEdit& line, Widget& screen);

}  // namespace qn::game_console
