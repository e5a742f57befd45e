#pragma once

#include "engine/base/class.h"

namespace qn::game_battle {

/// The settings node of the time when there was but one list. Scripts still read and write it; no list follows it.
inline constexpr const char* kSharedNode = "BattleList";

/// What only scripts ask of the module: the main list, and that node.
void addScriptOperations(Class& battle);

}  // namespace qn::game_battle
