#pragma once

#include "mods/game_bot/bot.h"
#include "mods/game_bot/choices.h"
#include "mods/game_bot/script_set.h"
#include "modules/testing.h"

// For tests and benchmarks in a ModuleGame.
namespace qn::game_bot {

inline void loadBot() { ModuleGame::load({"client_textedit", "game_interface", "game_bot"}); }

/// Runs the set "/bot/test" with this script as its "main.lua". None when it does not load.
inline ScriptSet* startSet(const std::string& script) {
  Files::the().write("/bot/test/main.lua", script);
  storeChoice({true, "test"});
  loaded<Bot>()->refresh();
  return loaded<Bot>()->runningSet();
}

}  // namespace qn::game_bot
