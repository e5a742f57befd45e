#pragma once

#include "modules/game_interface/game_interface.h"

namespace qn::game_console {

/// A click on a column, a bar or a mini window, or the end of a dialog, leaves the focus on a widget that needs no
/// keys. This returns it to the chat's input from now on, or to its panel while that is hidden.
void keepKeysInChat(Object* owner, GameInterface& screen, Widget& input);

}  // namespace qn::game_console
