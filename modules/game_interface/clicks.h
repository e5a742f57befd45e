#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/game/creature.h"
#include "engine/graphics/window.h"

namespace qn {

/// A click on a square of the map, or on an item wherever it is shown. Each of the things may be none.
struct ThingClick {
  Point point;  // where a menu opens
  MouseButton button = MouseButton::Left;
  std::optional<Position> place = {};  // on the character's floor; none for an item that is not on the map
  Thing* look = nullptr;               // what is looked at there
  Thing* use = nullptr;                // what is used there
  Creature* creature = nullptr;        // on the square that was clicked, on whichever floor
  Creature* creatureAtPlace = nullptr;
};

/// On a phone the player first chooses what the next tap does.
struct TapShortcuts {
  std::function<std::string()> chosen;  // "look", "use", "attack" or "follow"; "none" or empty without a choice
  std::function<void()> reset;
};

class GameInterface;

namespace game_interface {

// By the rules of the controls that the player has chosen

/// False when the click means nothing.
bool answerClick(GameInterface& screen, const ThingClick& click);
/// What it would attack, follow, use or take. None when he walks, looks, talks or opens a menu.
const Thing* targetOf(GameInterface& screen, const ThingClick& click);
/// Whether it leads him there; with the smart left click he also tries what lies there.
bool isWalk(GameInterface& screen, const ThingClick& click);

/// One button is released while the other is still held.
bool areBothButtonsDown(MouseButton released);

}  // namespace game_interface
}  // namespace qn
