/*
 * Folds the quads of a draw list into a grid of tile hashes, then compares two such grids to find
 * what must be drawn again. compute() sets up the grid and hands each quad to add(), and a
 * textured quad that shows a framebuffer also to addShown(), which reads that framebuffer's own
 * grid through hashOf(). damageSince() compares the grids tile by tile with damageBetween() and
 * gathers the differences into rectangles. Quads must enter in drawing order, since the hashes
 * depend on it.
 */
#include "engine/graphics/tile_hashes.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <utility>

#include "engine/graphics/framebuffer.h"
#include "engine/graphics/shaders.h"

namespace qn {

namespace {

/// Beyond these, the calls for the pieces cost more than the pixels that they spare.
constexpr std::size_t kMostRects = 256;
constexpr double kMostShare = 0.8;

// The result depends on the order of the calls, so two quads that swap places give another hash.
// Zero mixed into zero stays zero; a start of 1 avoids that.
std::uint64_t mixed(std::uint64_t hash, std::uint64_t more) {
  hash = (hash ^ more) * 0x9E3779B97F4A7C15;
  return hash ^ hash >> 29;
}

std::uint64_t hashOfQuad(const Vertex* quad, std::uint64_t seed) {
  std::uint64_t words[4][4];
  // The corners are hashed as raw memory, four words each. A Vertex of another size than 32 bytes
  // stops the build here instead of being hashed in part.
  static_assert(sizeof words == 4 * sizeof(Vertex));
  std::memcpy(words, quad, sizeof words);
  // The corners do not wait for each other.
  const auto corner = [&](int i) {
    return mixed(mixed(mixed(mixed(seed, words[i][0]), words[i][1]), words[i][2]), words[i][3]);
  };
  return mixed(mixed(mixed(mixed(0, corner(0)), corner(1)), corner(2)), corner(3));
}

/// How its quads are drawn, apart from their texture.
std::uint64_t hashOfManner(const DrawList::Batch& batch, std::int64_t time) {
  const Shaders::Shader& shader = Shaders::the().get(batch.shader);
  const std::uint64_t hash = mixed(mixed(1 + batch.multiplies, 0), std::bit_cast<std::uint32_t>(batch.scale));
  // The time counts only for a moving shader; for a still one it would damage the tiles although
  // their pixels stay the same.
  return mixed(mixed(hash, shader.version), shader.isMoving ? time : 0);
}

/// Adds a rectangle, as a part of one right above it if there is one.
void join(std::vector<Rect>& rects, const Rect& more) {
  // Only an equal column fits: {0, 0, 32, 16} followed by {0, 16, 32, 16} becomes {0, 0, 32, 32}.
  // Another x or width starts a rectangle of its own.
  const auto above = std::ranges::find_if(
      rects, [&](const Rect& rect) { return rect.bottom() == more.y && rect.x == more.x && rect.width == more.width; });
  if (above != rects.end())
    above->height += more.height;
  else
    rects.push_back(more);
}

}  // namespace

void TileHashes::compute(const DrawList& list, Size pixels, std::int64_t time) {
  pixels_ = pixels;
  // Rounded up, so that a tile cut off by the edge counts: 100 pixels take (100 + 15) / 16 = 7
  // columns.
  columns_ = (pixels.width + kTile - 1) / kTile;
  rows_ = (pixels.height + kTile - 1) / kTile;
  // The ground colour seeds `whole`, so another ground damages the full picture.
  tiles_.assign(static_cast<std::size_t>(columns_) * rows_, {mixed(1, std::bit_cast<std::uint32_t>(list.ground))});
  for (const DrawList::Batch& batch : list.batches) {
    const std::uint64_t plain = hashOfManner(batch, time);
    const std::uint64_t textured =
        mixed(mixed(plain, reinterpret_cast<std::uintptr_t>(batch.atlas)), batch.atlas->revision());
    const Framebuffer* shown = Framebuffer::shownBy(batch);
    for (std::size_t at = batch.first; at < batch.end; at += 4) {
      const Vertex* quad = &list.quads[at];
      const Rect& area = list.areas[at / 4];
      // Plain quads leave the atlas out of their hash, so a new revision of it does not damage
      // them.
      const bool isPlain = quad->flags & Vertex::Plain;
      add(area, hashOfQuad(quad, isPlain ? plain : textured));
      if (shown && !isPlain) addShown(quad, area, batch.scale, shown->hashes());
    }
  }
}

Rect TileHashes::tilesOf(const Rect& pixels) const {
  const int left = std::max(pixels.x, 0) / kTile, top = std::max(pixels.y, 0) / kTile;
  // The end is rounded up: pixels 20 to 40 give left 1 and end (40 + 15) / 16 = 3, which are tiles
  // 1 and 2.
  return {left, top, std::min((pixels.right() + kTile - 1) / kTile, columns_) - left,
          std::min((pixels.bottom() + kTile - 1) / kTile, rows_) - top};
}

// Takes in full tiles, so a change beside the asked pixels but in a tile that they touch alters
// the result too. That may damage too much, but not too little.
std::uint64_t TileHashes::hashOf(const Rect& pixels) const {
  const Rect tiles = tilesOf(pixels);
  std::uint64_t hash = 1;
  for (int row = tiles.y; row < tiles.bottom(); ++row)
    for (int column = tiles.x; column < tiles.right(); ++column) {
      const Tile& tile = tiles_[row * columns_ + column];
      hash = mixed(hash + tile.parts, tile.whole);
    }
  return hash;
}

// The rectangle must lie within the picture, because tiles are indexed here without clamping. For
// x from 8 to 72 in a fully covered row, tile 0 is a part (8 to 16), tiles 1 to 3 are covered, and
// tile 4 is a part (0 to 8).
void TileHashes::add(const Rect& pixels, std::uint64_t hash) {
  const int right = pixels.right(), bottom = pixels.bottom();
  for (int y = pixels.y / kTile * kTile; y < bottom; y += kTile) {
    const bool coversRow = y >= pixels.y && y + kTile <= bottom;
    Tile* tile = &tiles_[y / kTile * columns_ + pixels.x / kTile];
    for (int x = pixels.x / kTile * kTile; x < right; x += kTile, ++tile) {
      if (coversRow && x >= pixels.x)
        for (; x + kTile <= right; x += kTile, ++tile) tile->whole = mixed(tile->whole, hash);
      // The covered tiles may have reached the right edge exactly; then no part is left over.
      if (x >= right) break;
      tile->parts = mixed(tile->parts + tile->whole, hash);  // with its place among the others
      tile->left = std::min(tile->left, std::max(pixels.x - x, 0));
      tile->top = std::min(tile->top, std::max(pixels.y - y, 0));
      tile->right = std::max(tile->right, std::min(right - x, kTile));
      tile->bottom = std::max(tile->bottom, std::min(bottom - y, kTile));
    }
  }
}

void TileHashes::addShown(const Vertex* quad, const Rect& area, float scale, const TileHashes& shown) {
  // A shader may look anywhere.
  if (quad->shader || (quad->flags & Vertex::Aligned) || !isUpright(quad))
    return add(area, shown.hashOf({0, 0, shown.pixels_.width, shown.pixels_.height}));

  // The first texel that the tile with this number may show, and how many.
  const auto texels = [&](int tile, float Vertex::*place, float Vertex::*texel, int size) {
    // Texels per screen pixel, negative for a mirrored quad. With 100 units showing 100 texels at
    // scale 2 it is 0.5, so tile 1 spans texels 8 to 16 and, with the blur, yields first 7 and
    // count 11.
    const float step = (quad[2].*texel - quad[0].*texel) / ((quad[2].*place - quad[0].*place) * scale);
    const float from = quad[0].*texel + (static_cast<float>(tile * kTile) - quad[0].*place * scale) * step;
    const float to = from + kTile * step;
    // With 0.f as its first argument, std::max turns a NaN, as from 0 / 0 for a quad without
    // extent, into 0 before the cast.
    const auto inside = [&](float at) { return static_cast<int>(std::min(std::max(0.f, at), size - 1.f)); };
    constexpr float kBlur = 1;  // smoothing reads the neighbours
    const int first = inside(std::min(from, to) - kBlur);
    return std::pair(first, inside(std::max(from, to) + kBlur) + 1 - first);
  };
  const Rect tiles = tilesOf(area);
  std::vector<std::pair<int, int>> across;
  for (int column = tiles.x; column < tiles.right(); ++column)
    across.push_back(texels(column, &Vertex::x, &Vertex::u, shown.pixels_.width));
  for (int row = tiles.y; row < tiles.bottom(); ++row) {
    const auto [top, height] = texels(row, &Vertex::y, &Vertex::v, shown.pixels_.height);
    Tile* tile = &tiles_[row * columns_ + tiles.x];
    for (const auto& [left, width] : across) {
      // Goes into `whole` even where the quad touches only a part of the tile, so a change in the
      // framebuffer damages the full tile.
      tile->whole = mixed(tile->whole, shown.hashOf({left, top, width, height}));
      ++tile;
    }
  }
}

Rect TileHashes::damageBetween(const Tile& before, const Tile& now) {
  if (before.whole != now.whole) return {0, 0, kTile, kTile};
  if (before.parts == now.parts) return {};
  // Covers both where the parts were and where they are now: 2 to 5 before and 4 to 9 now give 2
  // to 9. A tile without parts has left 16 and right 0, which leaves the other's box as it is.
  const int left = std::min(before.left, now.left), top = std::min(before.top, now.top);
  return {left, top, std::max(before.right, now.right) - left, std::max(before.bottom, now.bottom) - top};
}

std::vector<Rect> TileHashes::damageSince(const TileHashes& before) const {
  const Rect whole{0, 0, pixels_.width, pixels_.height};
  // Grids of different sizes cannot be compared by index.
  if (before.pixels_ != pixels_) return {whole};
  std::vector<Rect> damage;
  double pixels = 0;
  for (int row = 0; row < rows_; ++row) {
    Rect run;  // of damaged tiles side by side
    // One round past the last column brings an empty part, which closes a run that reaches the
    // edge of the row.
    for (int column = 0; column <= columns_; ++column) {
      const int at = row * columns_ + column;
      if (const Rect part = column < columns_ ? damageBetween(before.tiles_[at], tiles_[at]) : Rect();
          !part.isEmpty()) {
        run = run.united(part.moved({column * kTile, row * kTile}));
      } else if (!run.isEmpty()) {
        pixels += run.width * run.height;
        // Tiles at the right and bottom may hang over the picture, so the run is cut to it. The
        // exchange empties `run` for the next one.
        join(damage, std::exchange(run, {}).intersection(whole));
      }
    }
    // Checked after each row, which also bounds the list that join() searches.
    if (damage.size() > kMostRects || pixels > kMostShare * whole.width * whole.height) return {whole};
  }
  return damage;
}

}  // namespace qn
