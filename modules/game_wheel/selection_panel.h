#pragma once

#include "modules/game_wheel/wheel_view.h"

namespace qn::game_wheel {

/// Left of the wheel: the points that are left, and what the player has clicked.
void showSelection(Widget& panel, const WheelState& state, const Selection& selection);
/// Below it: the slice that was last under the pointer; 0 for none.
void showHoveredSlice(Widget& page, const WheelState& state, int slice);

}  // namespace qn::game_wheel
