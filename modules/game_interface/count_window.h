#pragma once

#include <functional>

#include "engine/game/thing.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn::game_interface {

/// Lets the player choose how many of a stack he means: by typing, the arrow keys or the bar. Untouched, it is all. The
/// window is destroyed after the answer, or without one when he cancels.
void askForCount(const Item& item, WindowWidget& window, std::function<void(int)> chosen);

}  // namespace qn::game_interface
