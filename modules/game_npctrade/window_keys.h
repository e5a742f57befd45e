#pragma once

#include "engine/toolkit/text_edit.h"

namespace qn::game_npctrade {

/// The player walks and chats while he trades: a press into the window gives it the keys only for the field that he
/// presses, and takes them from any other. The line in which he talks keeps them.
void leaveKeysToGame(Widget& window, const TextEdit* talkLine = nullptr);

}  // namespace qn::game_npctrade
