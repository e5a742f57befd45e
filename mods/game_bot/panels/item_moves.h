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

/// With its like, else into the first bag that has room; none when all are full.
std::optional<Position> placeForLoot(const Item& item, const std::vector<Container*>& bags);

}  // namespace qn::game_bot
