#pragma once

#include "engine/view/item_view.h"

namespace qn {
class GameInterface;
}

namespace qn::game_interface {

/// Gives every item view, whoever has made it, its dragging, drops, clicks and tooltip, as long as the screen lives. A
/// handler that a layout or a script assigns to a view takes the place of the one here.
///
/// A press holds the item that lies in the slot. It is a click until the pointer leaves the slot, and then a drag. A
/// drop means the slot on which it ends.
void followItemGestures(GameInterface& screen);

bool canAcceptDrop(const ItemView& view, const Widget& dragged, Point point);
/// As if the view had accepted it. False when nothing comes of it.
bool takeDrop(ItemView& view, Widget& dragged);

/// Whether it shows a real item of the game, unlike a price, a virtual item or an action slot.
bool isSlotOfGame(const Widget& widget);

/// Words in lines of at most so many bytes; a longer word stands alone.
std::string wrapWords(std::string_view text, std::size_t width);

}  // namespace qn::game_interface
