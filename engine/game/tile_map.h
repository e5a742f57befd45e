#pragma once

#include <unordered_map>

#include "engine/game/tile.h"

namespace qn {

/// The known squares, stored in chunks. The last chunk is cached, so look-ups of nearby squares are fast.
class TileMap {
 public:
  Tile* find(const Position& position) const {
    const Block* block = blockOf(position);
    return block ? block->tiles[indexOf(position)].get() : nullptr;
  }
  /// A new, empty square where nothing was known.
  Tile& findOrMake(const Position& position);
  void remove(const Position& position);
  /// Row by row, from north-west to south-east.
  std::vector<Tile*> ofFloor(int z) const;

 private:
  static constexpr int kSide = 32;
  struct Block {
    std::array<Ref<Tile>, kSide * kSide> tiles;
    int count = 0;
  };
  static std::uint32_t keyOf(const Position& p) { return p.z << 22 | (p.y / kSide) << 11 | p.x / kSide; }
  static std::size_t indexOf(const Position& p) { return p.y % kSide * kSide + p.x % kSide; }
  Block* blockOf(const Position& position) const;

  std::unordered_map<std::uint32_t, std::unique_ptr<Block>> blocks_;
  mutable std::uint32_t lastKey_ = ~0u;  // no block has it
  mutable Block* last_ = nullptr;
};

inline TileMap::Block* TileMap::blockOf(const Position& position) const {
  const std::uint32_t key = keyOf(position);
  if (key != lastKey_) {
    const auto found = blocks_.find(key);
    lastKey_ = key;
    last_ = found == blocks_.end() ? nullptr : found->second.get();
  }
  return last_;
}

}  // namespace qn
