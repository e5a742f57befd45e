/*
 * Makes the pictures of a thing from the tiles that its row names, one for each phase, and sends
 * each through a fixed chain of changes that ends with the shadow. Flowers and trousers are drawn
 * by code and skip that chain. Tinting and the standing shadow are also used for the looks of
 * creatures.
 */
#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "tools/practice/grounds.h"
#include "tools/practice/looks.h"

namespace qn::art {
namespace {

constexpr Color kShadow{24, 18, 30, 80};

/// "brazier*" gives the names of all phases, "a+b" both, any other name itself.
std::vector<std::string> phaseNames(const std::string& tile, const TilePackage& tiles) {
  std::vector<std::string> names;
  if (tile.ends_with('*')) {
    const std::string base = tile.substr(0, tile.size() - 1);
    // A phase that the package lacks is left out, so there may be fewer than six pictures, or
    // none.
    for (const char* phase : {".111", ".112", ".113", ".114", ".115", ".116"})
      if (tiles.has(base + phase)) names.push_back(base + phase);
  } else {
    for (std::string_view name : split(tile, '+')) names.emplace_back(name);
  }
  return names;
}

/// What lies flat on the ground throws a thin shadow along its lower right edge.
Picture lying(const Picture& picture) {
  Picture out(picture.width, picture.height), shadow = picture;
  shadow.each([](int, int, Color& color) { color = kShadow; });
  paint(out, shadow, 1, 1);
  paint(out, picture, 0, 0);
  return out;
}

/// Lying on its back, or on its side.
Picture fallen(const Picture& picture, bool onSide) {
  // On its side means a quarter turn clockwise: in a picture 32 wide, the pixel at 0,0 goes to
  // 31,0. This turn needs a square picture. On its back, the rows change places from top to
  // bottom.
  Picture out(picture.width, picture.height);
  for (int y = 0; y < out.height; ++y)
    for (int x = 0; x < out.width; ++x)
      out.set(x, y, onSide ? picture.get(y, out.width - 1 - x) : picture.get(x, out.height - 1 - y));
  return out;
}

/// The package has no trousers.
Picture trousers(Color color) {
  Picture out(kSpriteSize, kSpriteSize);
  for (int y = 8; y < 26; ++y)
    for (int x = 9; x < 23; ++x) {
      // The gap between the legs widens downwards around 15.5, the middle of columns 9 to 22. In
      // row 14 it takes columns 15 and 16, in row 25 columns 14 to 17.
      const bool isGap = y > 13 && std::abs(x - 15.5) < 0.6 + (y - 13) * 0.12;
      if (isGap) continue;
      const bool isEdge = x == 9 || x == 22 || y == 25 || (y > 13 && std::abs(x - 15.5) < 1.7 + (y - 13) * 0.12);
      const double light = y < 11 ? 0.6 : 0.85 + 0.25 * noiseAt(x / 2, y / 2, 3) - (x > 18 ? 0.15 : 0);
      out.set(x, y, lit(color, isEdge ? 0.35 : light));
    }
  return out;
}

/// A part of a tile in the middle of an empty one; "x,y,width,height".
Picture partOf(const Picture& picture, const std::string& text) {
  const Rect part = Rect::parse(replaceAll(text, ",", " "));
  Picture out(picture.width, picture.height);
  paint(out, cropped(picture, part.x, part.y, part.width, part.height), (out.width - part.width) / 2,
        (out.height - part.height) / 2);
  return out;
}

}  // namespace

Picture tinted(const Picture& picture, Color color) {
  Picture out = picture;
  out.each([&](int, int, Color& pixel) {
    const std::uint8_t opacity = pixel.a;
    // Even black keeps a quarter of the light, and a luminance of 0.5 gives 0.975. The opacity is
    // put back because the whole pixel is replaced.
    pixel = lit(color, 0.25 + 1.45 * luminance(pixel));
    pixel.a = opacity;
  });
  return out;
}

Picture standing(const Picture& picture) {
  const Rect seen = visiblePart(picture);
  Picture out(picture.width, picture.height);
  // The shadow is an ellipse, two pixels to the right of the figure's middle. For a figure 20 wide
  // its half axes are 10.2 and 3.2; a narrow one still gets a half height of 3. The figure is
  // painted last, so it covers the shadow.
  const double middle = seen.x + seen.width / 2.0 + 2, ground = seen.bottom() - 2.5;
  const double halfWidth = seen.width * 0.46 + 1, halfHeight = std::max(3.0, seen.width * 0.16);
  for (int y = 0; y < out.height; ++y)
    for (int x = 0; x < out.width; ++x)
      if (std::hypot((x - middle) / halfWidth, (y - ground) / halfHeight) <= 1) out.set(x, y, kShadow);
  paint(out, picture, 0, 0);
  return out;
}

std::vector<Picture> picturesOf(const Row& row, TilePackage& tiles) {
  if (row.has("blossom")) {
    const std::string color = row.text("blossom");
    return {flowers(color == "none" ? std::nullopt : std::optional(Color::parse(color)), row.id())};
  }
  if (row.has("trousers")) return {lying(trousers(Color::parse(row.text("trousers"))))};
  std::vector<Picture> pictures;
  for (const std::string& name : phaseNames(row.tile(), tiles)) {
    // The order of the changes counts. The tint comes before the tile behind, which so keeps its
    // own colour, and the crop after it, so that it cuts both. The shadow comes last, so it falls
    // the same way on a fallen or doubled thing.
    Picture picture = tiles.tile(name);
    if (row.has("asis")) picture = mirrored(picture);
    if (row.has("tint")) picture = tinted(picture, Color::parse(row.text("tint")));
    if (const std::string behind = row.text("over", "none"); behind != "none") {
      Picture both = tiles.tile(behind);
      paint(both, picture, 0, 0);
      picture = both;
    }
    if (row.has("crop")) picture = partOf(picture, row.text("crop"));
    if (row.has("fallen")) picture = fallen(picture, row.text("fallen") == "side");
    if (row.has("big")) picture = doubled(picture);
    if (!row.has("flat")) picture = row.has("pickup") ? lying(picture) : standing(picture);
    pictures.push_back(std::move(picture));
  }
  return pictures;
}

}  // namespace qn::art
