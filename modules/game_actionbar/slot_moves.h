#pragma once

#include "modules/game_actionbar/store.h"

namespace qn::game_actionbar {

/// What was dragged from one place is dropped on another: it moves, or the two change places. Keys stay where they are.
/// False, and nothing changed, where it may not go.
bool moveAction(Store& store, Place from, Place to);

}  // namespace qn::game_actionbar
