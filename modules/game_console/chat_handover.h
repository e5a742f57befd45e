#pragma once

#include "modules/game_console/chat.h"

// The tabs with their lines, and the line that is being typed, outlast a change of language and a short loss of the
// connection.
namespace qn::game_console {

void handOverChat(const Chat& chat);
/// True after a lost connection: the server may have taken the player out of his channels.
bool takeOverChat(Chat& chat);

}  // namespace qn::game_console
