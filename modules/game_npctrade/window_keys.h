#pragma once

#include <functional>

#include "engine/toolkit/widget.h"

namespace qn::game_npctrade {

/// The player walks and chats while he trades: a press into the window gives it the keys only for one of its fields, and
/// takes them from that field unless it is to keep them.
void leaveKeysToGame(Widget& window, std::function<bool()> keepsKeys = [] { return false; });

}  // namespace qn::game_npctrade
