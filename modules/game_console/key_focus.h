#pragma once

#include "modules/game_interface/game_interface.h"

namespace qn::game_console {

/// A click on a column, a bar or a mini window, or the end of a dialog, leaves the keys with something that has no use
/// for them. From now on they come back to the chat's input, or to its panel while that is hidden.
void keepKeysInChat(Object* owner, GameInterface& screen, Widget& input);

}  // namespace qn::game_console
