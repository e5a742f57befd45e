#pragma once

namespace qn {
class GameInterface;
}

namespace qn::game_interface {

/// A search field on the game screen holds the focus while it is written in. Enter, Escape and a click on the map give
/// the keys back to the game.
void holdFocusForSearchFields(GameInterface& screen);

}  // namespace qn::game_interface
