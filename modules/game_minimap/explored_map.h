#pragma once

namespace qn::game_minimap {

/// Reads what the character has explored in earlier games, and adds what he sees now. A file that cannot be read is
/// kept under another name: what is explored from now on never takes its place.
void loadExploredMap();
/// In the background, without blocking the game. Nothing is written while an older map could be lost by it.
void saveExploredMapInBackground();
/// The same for the end of the program: waits until it is done.
void saveExploredMap();

}  // namespace qn::game_minimap
