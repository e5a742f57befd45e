#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_npctrade {

/// The player walks and chats while he trades: a press into the window gives it the keys only for the field that he
/// presses, and takes them from any other.
void leaveKeysToGame(Widget& window);

}  // namespace qn::game_npctrade
