#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_interface {

/// What the player presses in this window, and it does not use itself, is heard by a part of the game screen, as if
/// that had the keys.
void passKeysOn(Widget& window, Widget& heard);

}  // namespace qn::game_interface
