#pragma once

#include "engine/game/container.h"

// Where the panels move items.

namespace qn::game_bot {

struct ItemMove {
  Item* item;
  Position to;
};

/// The second stack of a kind that is not full, onto the first such.
std::optional<ItemMove> stacksToJoin(const Container& container);

/// Onto a stack of the same item, else into the first bag that has room; none when all are full.
std::optional<Position> placeForLoot(const Item& item, const std::vector<Container*>& bags);

}  // namespace qn::game_bot
