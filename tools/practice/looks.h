#pragma once

#include "tools/practice/sprite_book.h"
#include "tools/practice/table.h"
#include "tools/practice/tile_package.h"

namespace qn::art {

/// Everything that a creature's looks need: four directions, steps, and for people colours, addons and riding.
ThingRecord makeLook(const Row& row, TilePackage& tiles, SpriteBook& book);

/// The tile of a row and its phases, as the words before things.txt say.
std::vector<Picture> picturesOf(const Row& row, TilePackage& tiles);

/// Coloured anew, its light and shade kept.
Picture tinted(const Picture& picture, Color color);

/// With the shadow that it throws on the ground.
Picture standing(const Picture& picture);

}  // namespace qn::art
