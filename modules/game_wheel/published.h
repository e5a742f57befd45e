#pragma once

#include "engine/base/object.h"

namespace qn::game_wheel {

class WheelWindow;

/// Gives the module the fields WheelOfDestiny, GemAtelier and Workshop, through which scripts reach the three menus.
void publishParts(Object& module, WheelWindow& window);

}  // namespace qn::game_wheel
