#pragma once

#include "modules/game_interface/game_interface.h"

namespace qn {
class TextEdit;
}

namespace qn::game_console {

/// From now on the chat's line has the keys of the game screen, except for a field there that the player has clicked
/// on, and for dialogs. Such a field in a side window gives them back at Enter, Escape, or a press anywhere else.
void keepKeysInChat(Object* owner, GameInterface& screen, TextEdit& line);

}  // namespace qn::game_console
