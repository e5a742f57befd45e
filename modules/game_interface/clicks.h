#pragma once

#include <optional>

#include "engine/game/thing.h"
#include "engine/graphics/window.h"

namespace qn::game_interface {

/// A click on a square of the map, or on an item wherever it is shown.
struct ThingClick {
  MouseButton button = MouseButton::Left;
  std::optional<Position> place = {};  // on the character's floor; none for an item that is not on the map
  Thing* look = nullptr;               // what is looked at there, or none
  Thing* use = nullptr;                // what is used there, or none
};

/// Left walks there, with Shift it looks, with Ctrl it uses what is there. False when the click means nothing.
bool answerClick(const ThingClick& click);

/// Opens a container, begins to aim with what is used with something else, and uses anything else.
void openOrUse(Thing& thing);

}  // namespace qn::game_interface
