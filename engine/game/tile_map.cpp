/*
 * Makes, removes and lists squares in blocks of 32 by 32, each freed when its last square goes.
 */
#include "engine/game/tile_map.h"

namespace qn {

Tile& TileMap::findOrMake(const Position& position) {
  Block* block = blockOf(position);
  // blockOf() has just cached this key with no block, so last_ must be set, or find() would keep
  // missing the new one.
  if (!block) block = last_ = (blocks_[keyOf(position)] = std::make_unique<Block>()).get();
  Ref<Tile>& tile = block->tiles[indexOf(position)];
  if (!tile) {
    tile = make<Tile>(position);
    ++block->count;
  }
  return *tile;
}

void TileMap::remove(const Position& position) {
  Block* block = blockOf(position);
  if (!block || !block->tiles[indexOf(position)]) return;
  block->tiles[indexOf(position)] = nullptr;
  if (--block->count > 0) return;
  // The block is about to be freed. lastKey_ may stay, as null is now the right answer for it.
  last_ = nullptr;
  blocks_.erase(keyOf(position));
}

std::vector<Tile*> TileMap::ofFloor(int z) const {
  std::vector<Tile*> tiles;
  for (const auto& [key, block] : blocks_) {
    if (static_cast<int>(key >> 22) != z) continue;
    for (const Ref<Tile>& tile : block->tiles)
      if (tile) tiles.push_back(tile.get());
  }
  std::ranges::sort(tiles, {}, [](const Tile* tile) { return std::pair(tile->position().y, tile->position().x); });
  return tiles;
}

}  // namespace qn
