#pragma once

#include "engine/base/geometry.h"
#include "engine/protocol/numbers.h"
#include "modules/client_options/option_defaults.h"

namespace qn::game_textmessage {

/// Where a server's message appears, and how.
struct MessageStyle {
  Color color;
  const char* tab = nullptr;               // of the console, in English; none: no copy goes there
  bool ConsoleOptions::*option = nullptr;  // which the copy needs; none: always
  const char* label = nullptr;             // over the map; none: it is not shown there
  bool isLoot = false;                     // names items as "{id|name}", in the colour of their worth
  bool isNpcTalk = false;                  // the console marks the NPC's keywords
};

/// The style of a mode in this client version; none for a mode that this module does not handle.
const MessageStyle* messageStyle(MessageMode mode, int clientVersion);
/// All that have one.
std::vector<MessageMode> styledModes();

// The same tables for scripts: the styles by their names, and those of the modes by their numbers.

Record messageStylesByName();
Record messageStylesByMode(int clientVersion);

/// Long enough to read it, in milliseconds, and at most ten seconds.
int visibleTime(const std::string& text);
/// As much of it as may cover the map: a few lines.
std::string shortened(const std::string& text);

}  // namespace qn::game_textmessage
