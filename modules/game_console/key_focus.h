#pragma once

#include "modules/game_console/chat_input.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_console {

/// A click on a column, a bar or a mini window, or the end of a dialog, leaves the focus on a widget that needs no
/// keys. This returns it from now on to the line in which the player writes, or to the chat's panel while he does not.
void keepKeysInChat(Object* owner, GameInterface& screen, ChatInput& input);

}  // namespace qn::game_console
