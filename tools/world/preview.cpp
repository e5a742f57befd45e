/*
 * Paints the town or a whole category of things into a picture in memory, straight from sprites
 * and without a window. drawTown() goes from the viewed floor upwards, so that higher floors cover
 * lower ones, and paints each floor in two turns, grounds before the rest. Both functions leave
 * the choice of sprites, the shifts and the outfit colours to Artist, which holds only references:
 * types and picture must outlive it.
 */
#include "tools/world/preview.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace qn::art {
namespace {

// Smaller numbers are higher up, larger ones below the ground.
constexpr int kGround = 7;

/// Some colour for each number of an outfit; the game has its own table.
Color outfitColor(int number) {
  // Nineteen colours to a row, each row 12 percent darker: number 40 is column 2 of row 2, at a
  // light of 0.76. Numbers up to 132 end in row 6 with 0.28; the light must not fall below 0, or
  // the bytes would wrap.
  const int row = number / 19, column = number % 19;
  const double light = 1.0 - 0.12 * row;
  if (column == 0) return lit({230, 230, 230, 255}, light);
  // The cosine keeps each part between 0.1 and 1 of the light. The three parts are a third of a
  // circle apart, which makes the hue go round with the column.
  const auto part = [&](double shift) {
    return std::uint8_t(255 * light * (0.55 + 0.45 * std::cos((column - 1) / 18.0 * 6.283 + shift)));
  };
  return {part(0), part(-2.094), part(2.094), 255};
}

class Artist {
 public:
  Artist(const ThingTypes& types, Picture& out) : types_(types), out_(out) {}

  /// The thing's own square has its left upper corner at x, y.
  void draw(const ThingFrames& frames, int x, int y, int layer = 0, int patternX = 0, int patternY = 0,
            int patternZ = 0) {
    // Column and row 0 are the thing's own square; further ones reach left and up from it, so a
    // large thing stands on its lower right corner.
    for (int row = 0; row < frames.height; ++row)
      for (int column = 0; column < frames.width; ++column)
        paint(out_, sprite(frames.sprite(column, row, layer, patternX, patternY, patternZ)), x - column * kSpriteSize,
              y - row * kSpriteSize);
  }

  void drawItem(const MapItem& item, int x, int y, const Position& at) {
    const ThingType* type = types_.thingType(item.id);
    if (!type) return;
    const ThingFrames& frames = type->frames();
    x -= type->record().displacement.x, y -= type->record().displacement.y;
    // A stack's picture depends on its count, other things' on their place. Picture 5 of a stack
    // with 4 patterns across is column 1 of row 1; ground at x 101 with 4 patterns takes column 1,
    // so neighbouring squares vary.
    const int pattern = stackPattern(item.count);
    if (type->has(ThingAttribute::Stackable))
      draw(frames, x, y, 0, pattern % frames.patternsX, pattern / frames.patternsX);
    else
      draw(frames, x, y, 0, at.x % frames.patternsX, at.y % frames.patternsY);
  }

  void drawCreature(const Outfit& outfit, int x, int y, int direction) {
    const ThingType* type = types_.thingType(outfit.type, ThingCategory::Creature);
    if (!type) return;
    const ThingFrames& frames = type->frames();
    // Without a mask there is nothing to colour, and the thing is drawn in its full size. With
    // one, only the sprite of its own square is used.
    if (frames.layers < 2) return draw(frames, x, y, 0, direction);
    Picture body = sprite(frames.sprite(0, 0, 0, direction)), mask = sprite(frames.sprite(0, 0, 1, direction));
    mask.each([&](int i, int j, Color& part) {
      // The mask's colour names the part: red and green together the head, red the body, green the
      // legs, neither of them the feet.
      const int number = part.r && part.g ? outfit.head : part.r ? outfit.body : part.g ? outfit.legs : outfit.feet;
      // The outfit's colour is multiplied by the body's grey: 200 under 128 gives 100. White takes
      // the full colour, black stays black, and the body's alpha is kept.
      const Color color = outfitColor(number), light = body.get(i, j);
      body.set(i, j,
               {std::uint8_t(color.r * light.r / 255), std::uint8_t(color.g * light.g / 255),
                std::uint8_t(color.b * light.b / 255), light.a});
    });
    paint(out_, body, x, y);
  }

 private:
  Picture sprite(std::uint32_t number) const {
    SpritePixels pixels;
    Picture picture(kSpriteSize, kSpriteSize);
    // Copies bytes as they are, so both sides need the same layout. A number that cannot be read
    // leaves the picture as it was made.
    if (types_.sprites().read(number, pixels)) std::memcpy(picture.pixels.data(), pixels.data(), pixels.size());
    return picture;
  }

  const ThingTypes& types_;
  Picture& out_;
};

}  // namespace

Picture drawTown(const TownMap& map, const ThingTypes& types, const View& view) {
  Picture out(view.area.width * kSpriteSize, view.area.height * kSpriteSize, {0, 0, 0, 255});
  Artist artist(types, out);
  // Inside or underground just one floor is drawn; otherwise the floors go on up to 0.
  const int top = view.isInside || view.z > kGround ? view.z : 0;
  for (int z = view.z; z >= top; --z) {
    const int shift = view.z - z;  // a floor higher is drawn a square further up and left
    const auto place = [&](int x, int y) {
      return Point{(x - view.area.x - shift) * kSpriteSize, (y - view.area.y - shift) * kSpriteSize};
    };
    // Grounds first: what stands on one square may reach over the next.
    for (bool isGroundTurn : {true, false})
      for (int y = view.area.y; y < view.area.bottom() + shift + 2; ++y)
        for (int x = view.area.x; x < view.area.right() + shift + 2; ++x) {
          // The loops run past the right and lower edges by the floor's shift, which moves squares
          // back into view, and by 2 more for large things that reach in from there.
          const Position at{std::uint16_t(x), std::uint16_t(y), std::uint8_t(z)};
          const Point corner = place(x, y);
          // Grows with each thing's elevation in both turns, even when that thing is not drawn in
          // this one, since what lies above is raised all the same. A thing's own elevation lifts
          // only those after it.
          int lifted = 0;
          if (const MapStack* stack = map.stackAt(at))
            for (const MapItem& item : *stack) {
              const ThingType* type = types.thingType(item.id);
              const bool isGround =
                  type && (type->has(ThingAttribute::Ground) || type->has(ThingAttribute::GroundBorder));
              if (isGround == isGroundTurn) artist.drawItem(item, corner.x - lifted, corner.y - lifted, at);
              if (type) lifted += type->record().elevation;
            }
          // Creatures belong to the second turn; without this they would be painted twice.
          if (isGroundTurn) continue;
          for (const MapCitizen& citizen : map.citizens)
            if (citizen.at == at) artist.drawCreature(citizen.outfit, corner.x, corner.y, 2);
          for (const MapSpawn& spawn : map.spawns)
            for (int i = 0; i < spawn.count; ++i) {
              // The same rule as in take() of tools/town_pictures.cpp, so both show the creatures
              // at the same places.
              const Position stands{std::uint16_t(spawn.at.x + (i * 7 + 1) % 5 - 2),
                                    std::uint16_t(spawn.at.y + (i * 5) % 4 - 1), spawn.at.z};
              if (stands != at) continue;
              for (const Race& race : types.racesByName(spawn.race))
                if (race.name == spawn.race) artist.drawCreature(*race.outfit, corner.x, corner.y, i % 4);
            }
        }
  }
  return out;
}

Picture drawThings(const ThingTypes& types, ThingCategory category) {
  // Two sprites of 32 each way and a border of 1: the thing's own square is at 33,33 of its cell,
  // which leaves room for a thing two squares wide and high.
  constexpr int kColumns = 28, kCell = 66;
  std::vector<const ThingType*> all;
  for (int id = 0; id < 65536; ++id)
    if (const ThingType* type = types.thingType(id, category)) all.push_back(type);
  // The extra row takes the remainder and keeps the height above 0 when there is nothing to draw.
  Picture out(kColumns * kCell, (int(all.size()) / kColumns + 1) * kCell, {84, 104, 70, 255});
  Artist artist(types, out);
  for (std::size_t i = 0; i < all.size(); ++i) {
    const int x = int(i % kColumns) * kCell + kCell - kSpriteSize - 1,
              y = int(i / kColumns) * kCell + kCell - kSpriteSize - 1;
    Outfit outfit;
    outfit.type = all[i]->id();
    outfit.head = 21, outfit.body = 50, outfit.legs = 9, outfit.feet = 57;
    if (category == ThingCategory::Creature) {
      artist.drawCreature(outfit, x, y, 2);
      // Where a creature leaves part of its cell free, that part shows it in another direction;
      // one of a single square is seen from all four sides.
      if (all[i]->frames().width == 1) artist.drawCreature(outfit, x - 32, y, 1);
      if (all[i]->frames().height == 1) artist.drawCreature(outfit, x, y - 32, 3);
      if (all[i]->frames().width * all[i]->frames().height == 1) artist.drawCreature(outfit, x - 32, y - 32, 0);
    } else {
      artist.draw(all[i]->frames(), x, y);
    }
  }
  return out;
}

}  // namespace qn::art
