#pragma once

#include "engine/game/thing.h"

// What clicks and the menu both ask of the server.

namespace qn::game_interface {

/// The open container in which it lies, or none.
Container* containerAround(const Thing& thing);
/// An item that can be taken along.
bool isPortable(const Thing& thing);

void lookAt(const Thing& thing);
/// In the window of the container in which it lies, else in a new one.
void openInPlace(const Thing& thing);
void openInNewWindow(const Thing& thing);
/// The server treats a move to the thing's own position as a request to pick it up.
void pickUp(const Thing& thing);
/// To whoever is near, for a key or a click of the player.
void sayAloud(const std::string& text);
void sayHi();
Signal<"said aloud", const std::string&>& saidAloud();

/// The server knows it, and its window is there.
bool canQuickLoot();
void quickLoot(const Thing& thing);

enum class Stowing : std::uint8_t { Item, Content, AllOfType };
void stow(const Item& item, Stowing what, int count = 0);

}  // namespace qn::game_interface
