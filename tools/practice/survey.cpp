/*
 * Draws parts of the town from above and returns them as PNG bytes. Survey::draw walks the squares
 * and paints each stack in its order through drawItem, which shrinks a sprite when it first meets
 * it and keeps the small copy for later. satelliteSheets uses one Survey for all its sheets and so
 * shares those copies, while planOf makes its own at a finer detail.
 */
#include "tools/practice/survey.h"

#include <fmt/format.h>

#include "engine/graphics/png.h"

namespace qn::art {
namespace {

constexpr int kSheetSide = 64;                     // squares
constexpr int kSheetDetail = 8, kPlanDetail = 16;  // pixels each square

/// Each pixel is the mean of those that it stands for.
Picture shrunk(const SpritePixels& sprite, int side) {
  // The side should divide kSpriteSize evenly, or the last rows and columns of the sprite are left
  // out.
  const int step = kSpriteSize / side;
  Picture small(side, side);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      int red = 0, green = 0, blue = 0, cover = 0;
      for (int i = 0; i < step * step; ++i) {
        const std::uint8_t* pixel = &sprite[((y * step + i / step) * kSpriteSize + x * step + i % step) * 4];
        // Colours are weighted by alpha, so that transparent pixels do not darken the outlines.
        // One opaque pixel with red 200 among three clear ones keeps red 200 and gets alpha 63.
        red += pixel[0] * pixel[3], green += pixel[1] * pixel[3], blue += pixel[2] * pixel[3], cover += pixel[3];
      }
      if (cover > 0)
        small.set(x, y,
                  {std::uint8_t(red / cover), std::uint8_t(green / cover), std::uint8_t(blue / cover),
                   std::uint8_t(cover / (step * step))});
    }
  return small;
}

// Holds references to the town and the catalogue and pointers to its records, so both must outlive
// it. The small sprites fit one detail only, which is why the detail is fixed for each Survey.
class Survey {
 public:
  Survey(const TownMap& town, const Catalogue& things, int detail) : town_(town), things_(things), detail_(detail) {
    for (const ThingRecord& item : things.definitions().things[0]) items_[item.id] = &item;
  }

  Picture draw(const Rect& squares, int z) {
    Picture picture(squares.width * detail_, squares.height * detail_);
    // Large things reach up and left from their square, so those just beyond the edge count too.
    for (int y = 0; y < squares.height + 2; ++y)
      for (int x = 0; x < squares.width + 2; ++x) {
        const Position at{std::uint16_t(squares.x + x), std::uint16_t(squares.y + y), std::uint8_t(z)};
        if (const MapStack* stack = town_.stackAt(at))
          for (const MapItem& item : *stack) drawItem(picture, *items_.at(item.id), at, x, y);
      }
    return picture;
  }

 private:
  void drawItem(Picture& onto, const ThingRecord& item, const Position& at, int x, int y) {
    const ThingFrames& frames = item.frames;
    for (int row = 0; row < frames.height; ++row)
      for (int column = 0; column < frames.width; ++column) {
        // The pattern follows the place in the world, not in the picture, so patterned ground
        // continues without a break from one sheet to the next.
        const std::uint32_t number = frames.sprite(column, row, 0, at.x % frames.patternsX, at.y % frames.patternsY);
        if (number == 0) continue;
        Picture& small = sprites_[number];
        // A width of 0 means that the map has just made the entry. Sprite numbers start at 1, the
        // list at 0.
        if (small.width == 0) small = shrunk(things_.sprites().sprites().at(number - 1), detail_);
        // Column 0 and row 0 are the item's own square; higher ones lie to the left and above. The
        // displacement is in pixels of the full sprite and is scaled down with it.
        paint(onto, small, (x - column) * detail_ - item.displacement.x * detail_ / kSpriteSize,
              (y - row) * detail_ - item.displacement.y * detail_ / kSpriteSize);
      }
  }

  const TownMap& town_;
  const Catalogue& things_;
  int detail_;
  std::map<int, const ThingRecord*> items_;
  std::map<std::uint32_t, Picture> sprites_;
};

std::string fileOf(const Picture& picture) {
  qn::Picture file{{picture.width, picture.height}};
  for (const Color& color : picture.pixels) file.rgba.insert(file.rgba.end(), {color.r, color.g, color.b, color.a});
  return writePng(file);
}

}  // namespace

std::map<std::string, std::string> satelliteSheets(const TownMap& town, const Catalogue& things) {
  Survey survey(town, things, kSheetDetail);
  std::map<std::string, std::string> sheets;
  for (const MapFloor& floor : town.floors) {
    if (floor.z > 7) continue;
    for (int y = 0; y < town.height; y += kSheetSide)
      for (int x = 0; x < town.width; x += kSheetSide) {
        // The last sheets shrink to what is left: a width of 150 gives sheets of 64, 64 and 22
        // squares.
        const Rect squares{town.x + x, town.y + y, std::min(kSheetSide, town.width - x),
                           std::min(kSheetSide, town.height - y)};
        const Picture sheet = survey.draw(squares, floor.z);
        // Sheets on which nothing is visible are left out of the result.
        if (std::ranges::any_of(sheet.pixels, &Color::a))
          sheets[fmt::format("satellite-{}-{}-{}-{}.png", int(floor.z), squares.x, squares.y, kSheetDetail)] =
              fileOf(sheet);
      }
  }
  return sheets;
}

std::string planOf(const MapPlace& place, const TownMap& town, const Catalogue& things) {
  constexpr int kWidth = 15, kHeight = 12;  // squares
  // Puts the building in the middle: from x 100 to 106 the plan starts at 96 and ends at 110, with
  // four squares on either side.
  const Rect squares{(place.from.x + place.to.x + 1 - kWidth) / 2, (place.from.y + place.to.y + 1 - kHeight) / 2,
                     kWidth, kHeight};
  return fileOf(Survey(town, things, kPlanDetail).draw(squares, place.from.z));
}

}  // namespace qn::art
