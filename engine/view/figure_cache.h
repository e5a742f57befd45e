#pragma once

#include <unordered_map>

#include "engine/graphics/atlas.h"
#include "engine/things/thing_types.h"

namespace qn {

/// What of a thing is to be seen: one of its pictures (see ThingFrames), and for creatures their clothes.
struct FigureLook {
  std::uint16_t id = 0;
  ThingCategory category = ThingCategory::Item;
  bool isWalking = false;
  std::uint8_t x = 0, y = 0, z = 0, phase = 0;
  std::uint8_t addons = 0, head = 0, body = 0, legs = 0, feet = 0;
  bool isPlain = false;  // in the sprites' own colours, whatever the outfit's
  friend bool operator==(const FigureLook&, const FigureLook&) = default;
};

/// A thing's picture in a texture, cut to what is to be seen of it and its margin.
struct Figure {
  Region region;
  std::int16_t x = 0, y = 0;  // in sprite pixels from the left upper corner of the thing's square
  Rect whole;                 // the picture before it was cut, from there too
};

/// So many transparent pixels surround it: shaders draw outlines and flames there.
constexpr int marginOf(ThingCategory category) { return category == ThingCategory::Creature ? 2 : 0; }

/// A cache of the game's pictures, composed from sprites and coloured when first drawn.
class FigureCache {
 public:
  /// In texture pages of their own.
  static FigureCache& ofMap();
  /// Among the interface's pictures, for widgets.
  static FigureCache& ofInterface();

  explicit FigureCache(Atlas& atlas) : atlas_(atlas) {}
  Atlas& atlas() { return atlas_; }

  /// Empty for a thing or sprite that does not exist. Valid until refresh() tells of a new edition.
  const Figure& of(const FigureLook& look);
  /// A picture by its path, with its feet on the square as a thing would stand there.
  const Figure& ofImage(const std::string& path);
  /// Call before a frame. The result changes when the cache was cleared: the game data have changed, the window was
  /// opened again, or it held too many figures.
  int refresh();

 private:
  struct Hash {
    std::size_t operator()(const FigureLook& look) const;
  };
  Figure make(const FigureLook& look);

  Atlas& atlas_;
  std::unordered_map<FigureLook, Figure, Hash> figures_;
  std::unordered_map<std::string, Figure> images_;
  int edition_ = 0, dataEdition_ = 0, atlasEdition_ = 0;
};

/// Adds the figure to quads; its square's corner lies at x, y.
void addFigure(Quads& out, const Figure& figure, float x, float y, Color tint = {}, std::uint8_t shader = 0);

}  // namespace qn
