#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_npctrade {

/// The player walks and chats while he trades: a press into the window gives it the keys only for the field that he
/// presses, and takes them from any other. The line in which he talks, if it has one, keeps them.
void leaveKeysToGame(Widget& window, const Widget* line = nullptr);

}  // namespace qn::game_npctrade
