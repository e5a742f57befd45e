#pragma once

#include <cstdint>
#include <vector>

#include "engine/graphics/draw_list.h"

namespace qn {

/// Damage detection: for each small tile of a picture, a hash of everything that decides its pixels (the quads that
/// touch it in their order, their textures and their shaders). Equal hashes mean equal pixels, so no caller has to
/// report what it has changed.
class TileHashes {
 public:
  static constexpr int kTile = 16;  // pixels

  /// Framebuffers that the list shows must have been drawn. `time` is what moving shaders are told.
  void compute(const DrawList& list, Size pixels, std::int64_t time);
  /// Where a picture with the hashes `before` has to be drawn again; the rectangles do not overlap.
  std::vector<Rect> damageSince(const TileHashes& before) const;

 private:
  /// Quads that cover the whole tile are hashed apart from those that touch only a part, so that a spark moving over
  /// the same ground damages only its own pixels.
  struct Tile {
    std::uint64_t whole = 0, parts = 0;
    int left = kTile, top = kTile, right = 0, bottom = 0;  // around the parts
  };
  /// In the tile's own pixels.
  static Rect damageBetween(const Tile& before, const Tile& now);

  /// The tiles that these pixels touch.
  Rect tilesOf(const Rect& pixels) const;
  std::uint64_t hashOf(const Rect& pixels) const;
  void add(const Rect& pixels, std::uint64_t hash);
  /// A quad that shows a framebuffer: each tile depends only on the part that it shows.
  void addShown(const Vertex* quad, const Rect& area, float scale, const TileHashes& shown);

  Size pixels_;
  int columns_ = 0, rows_ = 0;
  std::vector<Tile> tiles_;
};

}  // namespace qn
