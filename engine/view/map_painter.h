#pragma once

#include "engine/graphics/painter.h"
#include "engine/view/map_effects.h"
#include "engine/view/map_squares.h"

namespace qn {

/// Which part of the map a view shows, in squares of the floor on which its centre lies. A floor higher is drawn a
/// square further up and left.
struct MapCamera {
  double left = 0, top = 0, width = 15, height = 11;
  int z = 7;

  /// Where a square's left upper corner lies in the picture, in sprite pixels.
  double pictureX(double x, int floor) const { return (x - (z - floor) - left) * kSpriteSize; }
  double pictureY(double y, int floor) const { return (y - (z - floor) - top) * kSpriteSize; }
  friend bool operator==(const MapCamera&, const MapCamera&) = default;
};

/// A creature in the picture: where its square's corner lies, lift included, and how far above it the figure begins.
struct SeenCreature {
  Ref<Creature> creature;
  float x, y, top;
};

/// Something that shines, in sprite pixels of the picture.
struct SeenLight {
  float x, y, radius;
  Color color;
  friend bool operator==(const SeenLight&, const SeenLight&) = default;
};

/// Builds the map's quads, floor by floor, from the cached squares and from what moves.
class MapPainter {
 public:
  explicit MapPainter(FigureCache& figures) : figures_(figures), squares_(figures) {}

  MapSquares& squares() { return squares_; }

  /// Begins a picture; `grain` parts of a sprite pixel are the finest step in which things move.
  void begin(const MapCamera& camera, int highestFloor, int grain);
  /// Only these squares of the camera's floor are drawn; all of them for an empty rectangle.
  void setLimit(const Rect& squares) { limit_ = squares; }
  void paintFloor(Quads& out, int z, Color shade);

  const std::vector<SeenCreature>& creatures() const { return seen_; }
  const std::vector<SeenLight>& lights() const { return lights_; }
  void addLight(const SeenLight& light) { lights_.push_back(light); }
  /// Milliseconds until the picture changes by itself; 0 while something moves.
  std::int64_t left() const { return left_; }

 private:
  /// A creature whose drawing is deferred until the squares that it overlaps are drawn.
  struct DeferredCreature {
    Creature* creature;
    double x, y;  // where it is drawn
    int column, row, z, stackPosition;
  };
  void gather();
  void paintWalker(Quads& out, const DeferredCreature& walker, Color shade);
  void paintOwned(Quads& out, const DrawnSquare& square, float x, float y, Color shade);
  /// Those of one square, or of the whole floor.
  void paintEffects(Quads& out, std::optional<Point> square, int z, Color shade);
  void paintMissiles(Quads& out, int z, Color shade);
  const DrawnSquare& squareAt(int x, int y, int z) {
    return squares_.at({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), static_cast<std::uint8_t>(z)},
                       now_);
  }
  void shineLamps(const DrawnSquare& square);
  void shine(const ThingLight& light, double x, double y, int z);
  void shineAttached(const Object& owner, double x, double y, int z);
  bool isCovered(int x, int y, int z);
  float grained(double pixels) const { return static_cast<float>(std::floor(pixels * grain_ + 0.5) / grain_); }

  FigureCache& figures_;
  MapSquares squares_;
  MapCamera camera_;
  Rect limit_;
  int highestFloor_ = 0, grain_ = 1;
  std::int64_t now_ = 0, left_ = 0;
  std::vector<DeferredCreature> walkers_;
  std::vector<const DrawnSquare*> row_;
  std::vector<SeenCreature> seen_;
  std::vector<SeenLight> lights_;
};

}  // namespace qn
