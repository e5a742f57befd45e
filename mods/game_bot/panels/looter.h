#pragma once

#include "mods/game_bot/panels/panel_parts.h"

namespace qn::game_bot {

/// One run of the looting panel's macro: it moves one listed item out of a container that is marked `autoLooting`, or
/// opens the bags that this needs.
void lootOnce(ScriptSet& set, const LootList& list);

}  // namespace qn::game_bot
