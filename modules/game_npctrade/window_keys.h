#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_npctrade {

/// For a press into the window, or when it gets the keys: the player walks and chats while he trades, so it has them
/// only while he writes in one of its fields.
void leaveKeysToGame(Widget& window, FocusReason reason = FocusReason::Mouse);

}  // namespace qn::game_npctrade
