#include "tools/practice/looks.h"

#include <algorithm>

#include "engine/base/text.h"
#include "tools/practice/adornments.h"

namespace qn::art {
namespace {

// Layer 1 of a person says where each colour of the outfit goes.
constexpr Color kHead{255, 255, 0, 255}, kBody{255, 0, 0, 255}, kLegs{0, 255, 0, 255}, kFeet{0, 0, 255, 255};

enum { North, East, South, West };
using Steps = std::vector<Picture>;  // the first is also the picture of one that stands

/// Tiles are named "name.1dp" with a direction (1 north, 3 east, 5 south, 7 west) and a phase; large ones "name.xdp".
Steps stepsTowards(const std::string& look, char direction, TilePackage& tiles) {
  const bool isLarge = look.ends_with(".x");
  const std::string base = isLarge ? look : look + ".1";
  Steps steps;
  for (char phase : {'1', '2', '3'})
    if (const std::string name = base + direction + phase; tiles.has(name)) steps.push_back(tiles.tile(name));
  return steps;
}

Steps mirroredSteps(Steps steps) {
  for (Picture& step : steps) step = mirrored(step);
  return steps;
}

/// What the package lacks comes from the other side. Its tiles arrive mirrored, so east and west change places.
std::array<Steps, 4> directionsOf(const std::string& look, TilePackage& tiles) {
  std::array<Steps, 4> all = {stepsTowards(look, '1', tiles), stepsTowards(look, '7', tiles),
                              stepsTowards(look, '5', tiles), stepsTowards(look, '3', tiles)};
  const bool hasOneView = all[East].empty() && all[West].empty();
  if (hasOneView) {
    if (all[South].empty()) all[South] = all[North];
    all[West] = all[South];
    all[East] = mirroredSteps(all[South]);
    all[North] = all[East];
  }
  // Some have the same view twice.
  if (!all[East].empty() && !all[West].empty() && all[East][0].pixels == all[West][0].pixels) all[West].clear();
  if (all[East].empty()) all[East] = mirroredSteps(all[West]);
  if (all[West].empty()) all[West] = mirroredSteps(all[East]);
  if (all[South].empty()) all[South] = all[West];
  if (all[North].empty()) all[North] = all[East];
  return all;
}

/// One foot after the other for a figure that the package only shows standing.
Steps walked(const Picture& figure) {
  const Rect seen = visiblePart(figure);
  Steps steps;
  for (bool left : {true, false}) {
    Picture step(figure.width, figure.height);
    for (int y = 0; y < figure.height; ++y)
      for (int x = 0; x < figure.width; ++x) {
        const bool isLifted = y >= seen.bottom() - seen.height / 4 && (x < seen.center().x) == left;
        if (figure.get(x, y).a > 0) step.set(x, isLifted ? y - 2 : y, figure.get(x, y));
      }
    steps.push_back(std::move(step));
  }
  return steps;
}

bool isSkin(Color c) {
  return luminance(c) > 0.38 && c.r > c.g + 12 && c.g > c.b + 6 && c.r - c.b > 35 && c.r - c.b < 130;
}
bool isGray(Color c) { return std::max({c.r, c.g, c.b}) - std::min({c.r, c.g, c.b}) < 26 && luminance(c) > 0.35; }

/// Which rows of a person are head, body, legs; and what keeps its colour.
struct Tailor {
  int head, body, legs;
  bool keepsGray;

  /// Turns what takes a colour gray and says in the mask which colour.
  void dress(Picture& figure, Picture& mask) const {
    const Rect seen = visiblePart(figure);
    const auto partOf = [&](int y) {
      return y - seen.y < head ? 0 : y - seen.y < head + body ? 1 : y - seen.y < head + body + legs ? 2 : 3;
    };
    double light[4] = {}, count[4] = {};
    const auto takesColor = [&](Color color) { return !isSkin(color) && !(keepsGray && isGray(color)); };
    figure.each([&](int, int y, Color& color) {
      if (takesColor(color)) light[partOf(y)] += luminance(color), ++count[partOf(y)];
    });
    mask = Picture(figure.width, figure.height);
    figure.each([&](int x, int y, Color& color) {
      if (!takesColor(color)) return;
      const int part = partOf(y);
      const double mean = light[part] / std::max(1.0, count[part]);
      const double value = std::clamp(0.66 + (luminance(color) - mean) * 1.5, 0.25, 1.0);
      const std::uint8_t gray = static_cast<std::uint8_t>(value * 255);
      color = {gray, gray, gray, 255};
      constexpr Color kParts[] = {kHead, kBody, kLegs, kFeet};
      mask.set(x, y, kParts[part]);
    });
  }
};

/// An item made small enough to be worn.
Picture wornSize(const Picture& item, int largest) {
  const Rect seen = visiblePart(item);
  const int size = std::max(seen.width, seen.height), wanted = std::min(size, largest);
  Picture out(std::max(1, seen.width * wanted / size), std::max(1, seen.height * wanted / size));
  for (int y = 0; y < out.height; ++y)
    for (int x = 0; x < out.width; ++x) out.set(x, y, item.get(seen.x + x * size / wanted, seen.y + y * size / wanted));
  return out;
}

/// The first and the last column of a person's head: the widest piece at that height, beside which he may raise a weapon.
std::pair<int, int> headColumns(const Picture& figure) {
  const int y = visiblePart(figure).y + 4;
  std::pair<int, int> widest{0, -1};
  for (int x = 0, start = 0; x < figure.width; ++x) {
    if (figure.get(x, y).a == 0)
      start = x + 1;
    else if (x - start > widest.second - widest.first)
      widest = {start, x};
  }
  return widest;
}

/// With the head in the middle of the square as far as nothing is cut off, so that one helmet fits all people.
Picture underHelmet(const Picture& figure, const Picture& standing) {
  const auto [left, right] = headColumns(standing);
  const Rect seen = visiblePart(figure);
  Picture out(figure.width, figure.height);
  paint(out, figure, std::clamp((figure.width - left - right - 1) / 2, -seen.x, figure.width - seen.right()), 0);
  return out;
}

/// An addon sits on the "head", or at the "side" that faces away. Gear also covers the "hair" or the "chest", or is
/// carried in the "hand", on the "arm" or on the "back".
Picture addonPicture(const Picture& figure, const Picture& item, std::string_view place, int direction) {
  const Rect seen = visiblePart(figure);
  Picture worn = wornSize(item, place == "head" || place == "side" || place == "hand" ? 13 : 10);
  Picture out(figure.width, figure.height);
  if (place == "head") {
    const auto [left, right] = headColumns(figure);
    paint(out, worn, (left + right + 1 - worn.width) / 2, std::max(0, seen.y + 3 - worn.height));
    return out;
  }
  if (place == "back" && direction == South) return out;
  const int middle = seen.center().x - worn.width / 2, left = seen.x - 1, right = seen.right() - worn.width + 1;
  std::array<int, 4> across = {middle, left, right - 1, right};
  if (place == "chest" || place == "hair") across.fill((figure.width - worn.width + 1) / 2);
  if (place == "arm") across = {left, left, right, middle};
  if (place == "hand") across = {right + 4, right + 4, left - 4, left - 4};
  if (place == "hand" && (direction == South || direction == West)) worn = mirrored(worn);
  paint(out, worn, across[direction], seen.y + (place == "hair" ? -1 : place == "hand" ? 11 : 9));
  return out;
}

/// Who rides shows head and body, at the top of the square; the figure begins at row `top`.
Picture riding(const Picture& picture, int top) {
  constexpr int kSeen = 17;
  Picture out(picture.width, picture.height);
  paint(out, cropped(picture, 0, top, picture.width, kSeen), 0, 0);
  return out;
}

/// A rider sits in the middle of the square: a larger mount is made to fit under him.
Picture saddled(const Picture& mount) {
  if (mount.width <= kSpriteSize) return mount;
  const Picture small = wornSize(mount, kSpriteSize);
  Picture out(kSpriteSize, kSpriteSize);
  paint(out, small, (kSpriteSize - small.width) / 2, std::min(kSpriteSize - small.height, 10));
  return out;
}

Picture shadowed(const Picture& figure) { return visiblePart(figure).isEmpty() ? figure : standing(figure); }

ThingFrames personFrames(const Row& row, const std::array<Steps, 4>& directions, bool isWalking, TilePackage& tiles,
                         SpriteBook& book) {
  const Tailor tailor{row.number("head"), row.number("body"), row.number("legs"), row.text("keep") == "gray"};
  const std::string addons = row.text("addons"), places = row.has("places") ? row.text("places") : "head,side";
  std::vector<Picture> pictures;
  const int phases = isWalking ? 2 : 1;
  for (int phase = 0; phase < phases; ++phase)
    for (bool rides : {false, true})
      for (int worn = 0; worn < 3; ++worn)
        for (int direction = 0; direction < 4; ++direction) {
          Picture figure = underHelmet(directions[direction][phase], directions[direction][0]), mask;
          const int top = visiblePart(figure).y;
          if (worn > 0) {
            const std::string item(split(addons, ',')[worn - 1]);
            figure = addonPicture(figure, tiles.tile(item), split(places, ',')[worn - 1], direction);
            mask = Picture(figure.width, figure.height);
            if (row.has("dyed")) tailor.dress(figure, mask);
          } else {
            tailor.dress(figure, mask);
          }
          if (rides) {
            figure = riding(figure, top);
            mask = riding(mask, top);
          } else if (worn == 0) {
            figure = shadowed(figure);
          }
          pictures.push_back(std::move(figure));
          pictures.push_back(std::move(mask));
        }
  ThingFrames frames = cut(pictures, book);
  frames.layers = 2;
  frames.patternsX = 4;
  frames.patternsY = 3;
  frames.patternsZ = 2;
  frames.phases = phases;
  return frames;
}

ThingFrames animalFrames(const std::array<Steps, 4>& directions, bool isWalking, SpriteBook& book) {
  std::vector<Picture> pictures;
  const int phases = isWalking ? 2 : 1;
  for (int phase = 0; phase < phases; ++phase)
    for (const Steps& steps : directions) pictures.push_back(shadowed(steps[phase]));
  ThingFrames frames = cut(pictures, book);
  frames.patternsX = 4;
  frames.phases = phases;
  return frames;
}

ThingFrames adornmentFrames(Picture (*draw)(int direction, double turn), SpriteBook& book) {
  constexpr int kPhases = 6;
  std::vector<Picture> pictures;
  for (int phase = 0; phase < kPhases; ++phase)
    for (int direction = 0; direction < 4; ++direction) pictures.push_back(draw(direction, double(phase) / kPhases));
  ThingFrames frames = cut(pictures, book);
  frames.patternsX = 4;
  frames.phases = kPhases;
  return frames;
}

void time(ThingFrames& frames, std::uint16_t ms) { frames.timing.value.phases.assign(frames.phases, {ms, ms}); }

}  // namespace

ThingRecord makeLook(const Row& row, TilePackage& tiles, SpriteBook& book) {
  ThingRecord look;
  look.id = row.id();
  look.name = row.name();
  if (row.has("adornment")) {
    look.frames = adornmentFrames(row.text("adornment") == "wings" ? wingsPicture : auraPicture, book);
    time(look.frames, 130);
    return look;
  }

  std::array<Steps, 4> directions = directionsOf(row.tile(), tiles);
  for (Steps& steps : directions) {
    if (row.has("tint"))
      for (Picture& step : steps) step = tinted(step, Color::parse(row.text("tint")));
    if (row.has("mount")) std::ranges::transform(steps, steps.begin(), saddled);
    if (steps.size() < 2) steps = walked(steps.at(0));
  }
  if (row.has("person")) {
    look.frames = personFrames(row, directions, false, tiles, book);
    look.walking.value = personFrames(row, directions, true, tiles, book);
  } else {
    look.frames = animalFrames(directions, false, book);
    look.walking.value = animalFrames(directions, true, book);
  }
  time(look.frames, 500);
  time(*look.walking.value, 150);
  return look;
}

}  // namespace qn::art
