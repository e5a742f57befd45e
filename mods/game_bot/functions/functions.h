#pragma once

#include "mods/game_bot/script_set.h"

namespace qn::game_bot {

/// Gives a new sandbox all the names that scripts find there: every family below, then aliases.lua.
void fillSandbox(ScriptSet& set);

// Each adds one family of names, and uses no other family while it does so.

void addOwnHttp(ScriptSet& set);
void addTimerFunctions(ScriptSet& set);
void addCallbackFunctions(ScriptSet& set);
void addWidgetFunctions(ScriptSet& set);
void addToolFunctions(ScriptSet& set);
void addMapFunctions(ScriptSet& set);
void addPlayerFunctions(ScriptSet& set);
void addPlayersHand(ScriptSet& set);
void addNpcFunctions(ScriptSet& set);
void addPanels(ScriptSet& set);
void addConfigFunctions(ScriptSet& set);
void addIconFunctions(ScriptSet& set);
void addBotServer(ScriptSet& set);

/// For a click on what was made without a function, or with the name of one that comes later in the file.
constexpr const char* kNoCallback = "callback not set!";

/// The argument at this place, counted from 0; none when there are fewer.
inline Value argumentAt(Arguments arguments, std::size_t place) {
  return place < arguments.size() ? arguments[place] : Value();
}

}  // namespace qn::game_bot
