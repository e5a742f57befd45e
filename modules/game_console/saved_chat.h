#pragma once

#include "modules/gamelib/chat_lines.h"

namespace qn::game_console {

/// Appends the lines to the file "World - Character - Tab.txt" in the player's folder, and tells him how that went.
void saveChat(const ChatLines& lines, const std::string& world, const std::string& character, const std::string& tab);

}  // namespace qn::game_console
