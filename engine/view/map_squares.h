#pragma once

#include <array>

#include "engine/game/tile.h"
#include "engine/view/figure_cache.h"

namespace qn {

/// How a square of the map looks, without its creatures. Sprite pixels from its left upper corner.
struct DrawnSquare {
  Position position = Position::invalid();
  /// First the ground and its borders, which lie below everything on the neighbouring squares too; then what stands
  /// here, then what is drawn over creatures.
  Quads quads;
  std::uint32_t standing = 0, over = 0;  // where these begin
  int lift = 0;                          // by which creatures are drawn further up and left
  bool isCovering = false;               // nothing of a lower floor is seen through it
  std::int64_t until = 0;                // when one of its animations goes on, by the clock
  std::vector<ThingLight> lights;
  std::vector<Ref<Object>> owners;  // the square itself or items on it, to which effects are attached
};

/// A cache of the squares' quads: only those are rebuilt that have changed or whose animation has advanced. A square
/// that the world has no more stays as it was seen last, until it is forgotten here too.
class MapSquares {
 public:
  explicit MapSquares(FigureCache& figures) : figures_(figures) {}

  /// Sizes the cache for so many squares in width and height; with more in view, entries evict each other.
  void setRange(int squares);
  const DrawnSquare& at(const Position& position, std::int64_t now) {
    DrawnSquare& square = slotOf(position);
    if (square.position != position || square.until <= now) draw(square, position, now);
    return square;
  }
  void forget(const Position& position);
  void forgetAll();

 private:
  DrawnSquare& slotOf(const Position& position) {
    std::vector<DrawnSquare>& floor = floors_[position.z];
    if (floor.empty()) floor.resize(static_cast<std::size_t>(side_) * side_);
    return floor[static_cast<std::size_t>(position.y & (side_ - 1)) * side_ + (position.x & (side_ - 1))];
  }
  void draw(DrawnSquare& square, const Position& position, std::int64_t now);

  FigureCache& figures_;
  int side_ = 32;  // a power of two: the cache is direct-mapped, so distant squares share an entry
  std::array<std::vector<DrawnSquare>, 16> floors_;
};

/// How an item lying there looks at this moment; `left` becomes the time until it looks different, if that is sooner.
FigureLook lookOf(const Item& item, const Position& at, std::int64_t now, std::int64_t& left);

/// Adds quads made before, moved and shaded.
void addQuads(Quads& out, std::span<const Vertex> quads, float x, float y, Color shade);

}  // namespace qn
