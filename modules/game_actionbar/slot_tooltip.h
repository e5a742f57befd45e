#pragma once

#include "modules/game_actionbar/readiness.h"

namespace qn::game_actionbar {

/// What a slot with this action and key tells of itself. The key may be empty.
std::string slotTooltip(SlotId id, const Action& action, const std::string& key, const Readiness& readiness);

/// Whether the action would take its item off.
bool isWorn(const Action& action);

}  // namespace qn::game_actionbar
