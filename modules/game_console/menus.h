#pragma once

#include "modules/game_console/chat.h"
#include "modules/game_console/console.h"

// The chat's context menus.
namespace qn::game_console {

/// For a line of a tab, or for none.
void showLineMenu(Chat& chat, ChatTab& tab, const ChatLine* line, Point at,
                  const std::vector<Console::SpeakerAction>& actions);
void showTabMenu(Chat& chat, ChatTab& tab, Point at);
void showReadOnlyMenu(Chat& chat, Point at);

}  // namespace qn::game_console
