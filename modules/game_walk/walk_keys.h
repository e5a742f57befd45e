/*
 * Pairs key names with directions, in four tables split by walking or turning and by whether the
 * keys are letters. The split matters to moves(), which searches the arrow and numpad tables in
 * both chat modes but the letters in one. A key put into the wrong table therefore reacts in the
 * wrong mode.
 */
#pragma once

#include <string>

#include "engine/protocol/numbers.h"
#include "modules/corelib/keybind/keybind.h"

// Which keys make the character walk or turn.

namespace qn::game_walk {

struct WalkKey {
  const char* key;
  Direction direction;
};
// Several names may lead to one direction: Up, Numpad8 and NUp all go north. Names need not be
// canonical, since moves() converts each before comparing.
inline constexpr WalkKey kWalkKeys[] = {
    {"Up", Direction::North},
    {"Right", Direction::East},
    {"Down", Direction::South},
    {"Left", Direction::West},
    {"Numpad8", Direction::North},
    {"Numpad9", Direction::NorthEast},
    {"Numpad6", Direction::East},
    {"Numpad3", Direction::SouthEast},
    {"Numpad2", Direction::South},
    {"Numpad1", Direction::SouthWest},
    {"Numpad4", Direction::West},
    {"Numpad7", Direction::NorthWest},
    // The same without Num Lock.
    {"NUp", Direction::North},
    {"NPgUp", Direction::NorthEast},
    {"NRight", Direction::East},
    {"NPgDown", Direction::SouthEast},
    {"NDown", Direction::South},
    {"NEnd", Direction::SouthWest},
    {"NLeft", Direction::West},
    {"NHome", Direction::NorthWest},
};
// Turning knows just the four straight directions, so there are no diagonals here, unlike in the
// walking tables.
inline constexpr WalkKey kTurnKeys[] = {{"Control+Up", Direction::North},
                                        {"Control+Right", Direction::East},
                                        {"Control+Down", Direction::South},
                                        {"Control+Left", Direction::West}};
inline constexpr WalkKey kWalkLetters[] = {
    {"W", Direction::North},     {"D", Direction::East},      {"S", Direction::South},     {"A", Direction::West},
    {"E", Direction::NorthEast}, {"Q", Direction::NorthWest}, {"C", Direction::SouthEast}, {"Z", Direction::SouthWest},
};
inline constexpr WalkKey kTurnLetters[] = {{"Control+W", Direction::North},
                                           {"Control+D", Direction::East},
                                           {"Control+S", Direction::South},
                                           {"Control+A", Direction::West}};

/// Whether the combination makes him walk or turn.
bool moves(const std::string& combo, ChatMode mode);

}  // namespace qn::game_walk
