#pragma once

#include "modules/game_console/chat.h"

// The tabs with their lines, and the line that is being typed, outlast a change of language.
namespace qn::game_console {

void handOverChat(const Chat& chat);
void takeOverChat(Chat& chat);

}  // namespace qn::game_console
