#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/game/creature.h"
#include "engine/graphics/window.h"

namespace qn {

/// A click on a square of the map, or on an item wherever it is shown: what lay there when the button went down. Each
/// of the things may be none.
struct ThingClick {
  Point point;  // where a menu opens
  MouseButton button = MouseButton::Left;
  std::optional<Position> place = {};  // on the character's floor; none for an item that is not on the map
  Ref<Thing> look = {};                // what is looked at there
  Ref<Thing> use = {};                 // what is used there
  Ref<Creature> creature = {};         // on the square that was clicked, on whichever floor
  Ref<Creature> creatureAtPlace = {};
};

/// On a phone the player first chooses what the next tap does.
struct TapShortcuts {
  std::function<std::string()> chosen;  // "look", "use", "attack" or "follow"; "none" or empty without a choice
  std::function<void()> reset;
};

class GameInterface;

namespace game_interface {

/// By the rules of the controls that the player has chosen. What has gone since the press is neither used nor attacked.
/// False when the click means nothing.
bool answerClick(GameInterface& screen, const ThingClick& click);

/// One button is released while the other is still held.
bool areBothButtonsDown(MouseButton released);

}  // namespace game_interface
}  // namespace qn
