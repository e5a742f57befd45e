/*
 * Composes pictures of things from their sprites, colours creatures by their outfit and stores the
 * results in an atlas. of() and ofImage() look a figure up and make it on first use; addFigure()
 * turns it into a quad. make() lays the sprites on a canvas, cuts off what is empty and remembers
 * how far the rest lies from the thing's square. refresh() empties everything when the data or the
 * atlas have changed or too much has gathered, so references and quads from before must not be
 * used after its number changes.
 */
#include "engine/view/figure_cache.h"

#include <bit>

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/graphics/png.h"
#include "engine/graphics/window.h"
#include "engine/system/files.h"
#include "engine/view/outfit_colors.h"

namespace qn {
namespace {

/// About 100 MB of textures. Beyond that, most cached figures will never be seen again.
constexpr std::size_t kMostFigures = 60'000;

/// Sprites laid over each other, as large as the thing.
struct Canvas {
  Size size;
  std::vector<std::uint8_t> pixels;

  explicit Canvas(const ThingFrames& frames)
      : size{frames.width * kSpriteSize, frames.height * kSpriteSize},
        pixels(static_cast<std::size_t>(size.width) * size.height * 4) {}

  // The sprite must lie wholly on the canvas; nothing is clipped here.
  void lay(const SpritePixels& sprite, int left, int top) {
    for (int y = 0; y < kSpriteSize; ++y)
      for (int x = 0; x < kSpriteSize; ++x) {
        const std::uint8_t* from = &sprite[static_cast<std::size_t>(y * kSpriteSize + x) * 4];
        std::uint8_t* to = &pixels[static_cast<std::size_t>((top + y) * size.width + left + x) * 4];
        if (from[3] == 0) continue;
        // Opaque pixels replace what is below, and on an empty pixel there is nothing to mix with,
        // so colour and alpha are copied as they are.
        if (from[3] == 255 || to[3] == 0) {
          std::copy_n(from, 4, to);
          continue;
        }
        // A part of 200 with alpha 128 over 100 gives (200 * 128 + 100 * 127) / 255 = 150.
        for (int c = 0; c < 3; ++c)
          to[c] = static_cast<std::uint8_t>((from[c] * from[3] + to[c] * (255 - from[3])) / 255);
        to[3] = std::max(to[3], from[3]);
      }
  }

  Rect visible() const {
    int left = size.width, top = size.height, right = 0, bottom = 0;
    for (int y = 0; y < size.height; ++y)
      for (int x = 0; x < size.width; ++x)
        if (pixels[static_cast<std::size_t>(y * size.width + x) * 4 + 3] != 0) {
          left = std::min(left, x), right = std::max(right, x + 1);
          top = std::min(top, y), bottom = y + 1;
        }
    // right and bottom lie one past the last visible pixel. If there was none, right is still 0
    // and the result is empty.
    return right > left ? Rect{left, top, right - left, bottom - top} : Rect();
  }
};

/// The mask is yellow, red, green and blue where head, body, legs and feet take their colours.
void color(SpritePixels& sprite, const SpritePixels& mask, const Color (&colors)[4]) {
  for (std::size_t i = 0; i < sprite.size(); i += 4) {
    if (mask[i + 3] == 0) continue;
    const bool red = mask[i] > 127, green = mask[i + 1] > 127, blue = mask[i + 2] > 127;
    if (!red && !green && !blue) continue;
    // Red with green has to be tested first, or yellow would be taken for red.
    const Color& color = colors[red && green ? 0 : red ? 1 : green ? 2 : 3];
    // Multiplying keeps the sprite's shading: 200 under a colour part of 102 becomes 80, and 255
    // leaves it unchanged.
    sprite[i] = static_cast<std::uint8_t>(sprite[i] * color.r / 255);
    sprite[i + 1] = static_cast<std::uint8_t>(sprite[i + 1] * color.g / 255);
    sprite[i + 2] = static_cast<std::uint8_t>(sprite[i + 2] * color.b / 255);
  }
}

}  // namespace

FigureCache& FigureCache::ofMap() {
  static auto* figures = new FigureCache(*new Atlas);
  return *figures;
}

FigureCache& FigureCache::ofInterface() {
  static auto* figures = new FigureCache(Atlas::shared());
  return *figures;
}

std::size_t FigureCache::Hash::operator()(const FigureLook& look) const {
  const auto pack = [](auto... bytes) {
    std::uint64_t packed = 0;
    ((packed = packed << 8 | static_cast<std::uint8_t>(bytes)), ...);
    return packed;
  };
  // Five bytes fill the lower 40 bits and the id the top 16, so they do not overlap.
  const std::uint64_t what = std::uint64_t(look.id) << 48 | pack(look.category, look.x, look.y, look.z, look.phase);
  const std::uint64_t clothes =
      pack(look.isWalking * 2 + look.isPlain, look.addons, look.head, look.body, look.legs, look.feet);
  // The rotation keeps equal bytes in both halves from simply cancelling out. The product's upper
  // bits are the best mixed, so they are folded into the lower ones at the end.
  const std::uint64_t mixed = (what ^ std::rotl(clothes, 23)) * 0x9E3779B97F4A7C15ull;
  return mixed ^ mixed >> 32;
}

int FigureCache::refresh() {
  const int data = ThingTypes::the().edition();
  // The number of figures is checked here and not in of(), so that nothing is cleared in the
  // middle of a frame.
  if (data != dataEdition_ || atlas_.edition() != atlasEdition_ || figures_.size() > kMostFigures) {
    // Regions are given back only to the atlas edition they came from; in a newer one the same
    // space may belong to another picture.
    if (atlas_.edition() == atlasEdition_) {
      for (const auto& [look, figure] : figures_) atlas_.remove(figure.region);
      for (const auto& [path, figure] : images_) atlas_.remove(figure.region);
    }
    // Widgets cache quads that point into the atlas, whose space is now reused: repaint them.
    if (!figures_.empty() && &atlas_ == &Atlas::shared()) addEvent(nullptr, [] { Window::the().repaintNeeded(); });
    figures_.clear();
    images_.clear();
    dataEdition_ = data;
    atlasEdition_ = atlas_.edition();
    ++edition_;
  }
  return edition_;
}

const Figure& FigureCache::of(const FigureLook& look) {
  // An empty result is kept as well, so a thing that does not exist is not looked up again for
  // every frame. References into the map survive later insertions.
  auto [at, isNew] = figures_.try_emplace(look);
  if (isNew) at->second = make(look);
  return at->second;
}

const Figure& FigureCache::ofImage(const std::string& path) {
  // A picture that cannot be read stays as an empty entry, so the warning comes once until the
  // cache is cleared.
  auto [at, isNew] = images_.try_emplace(path);
  if (!isNew) return at->second;
  const auto file = Files::the().read(Files::the().resolve(path, ".png"));
  if (const auto picture = file ? readPng(*file) : std::nullopt) {
    const Size size = picture->size;
    // Centred across the square and standing on its lower edge. If sprites have 32 pixels, a
    // picture of 48 by 40 starts at -8, -8.
    const Rect whole{(kSpriteSize - size.width) / 2, kSpriteSize - size.height, size.width, size.height};
    at->second = {atlas_.add(size, picture->rgba.data()), static_cast<std::int16_t>(whole.x),
                  static_cast<std::int16_t>(whole.y), whole};
  } else {
    warning("no picture {} for the map", path);
  }
  return at->second;
}

Figure FigureCache::make(const FigureLook& look) {
  const ThingTypes& types = ThingTypes::the();
  const ThingType* type = types.thingType(look.id, look.category);
  if (!type) return {};
  const ThingFrames& frames = type->frames(look.isWalking);
  const bool isColored = look.category == ThingCategory::Creature && frames.layers > 1 && !look.isPlain;
  const Color colors[] = {outfitColor(look.head), outfitColor(look.body), outfitColor(look.legs),
                          outfitColor(look.feet)};

  Canvas canvas(frames);
  SpritePixels sprite, mask;
  const auto lay = [&](int column, int row, int pattern) {
    // Columns and rows count from the lower right: in a thing two sprites wide, column 0 is the
    // right half and column 1 starts at 0.
    const int left = canvas.size.width - (column + 1) * kSpriteSize, top = canvas.size.height - (row + 1) * kSpriteSize;
    const auto number = [&](int layer) {
      return frames.sprite(column, row, layer, look.x < frames.patternsX ? look.x : 0, pattern, look.z, look.phase);
    };
    // A creature's layer 1 is its colour mask and must not be drawn; other things have all their
    // layers laid over each other.
    const int layers = look.category == ThingCategory::Creature ? 1 : frames.layers;
    for (int layer = 0; layer < layers; ++layer) {
      if (!types.sprites().read(number(layer), sprite)) continue;
      // Sprite and mask match pixel by pixel, so colouring has to happen before the sprite is
      // mixed into the canvas.
      if (isColored && types.sprites().read(number(1), mask)) color(sprite, mask, colors);
      canvas.lay(sprite, left, top);
    }
  };
  for (int row = 0; row < frames.height; ++row)
    for (int column = 0; column < frames.width; ++column) {
      lay(column, row, look.y);
      // Bit 0 stands for pattern 1, bit 1 for pattern 2: addons of 3 lay both over the base, which
      // therefore comes first.
      for (int addon = 1; addon < frames.patternsY; ++addon)
        if (look.category == ThingCategory::Creature && look.addons & 1 << (addon - 1)) lay(column, row, addon);
    }

  const Rect seen = canvas.visible();
  if (seen.isEmpty()) return {};
  const int margin = marginOf(look.category);
  const Size size{seen.width + 2 * margin, seen.height + 2 * margin};
  // Starts out as zeros, which makes the margin transparent.
  std::vector<std::uint8_t> cut(static_cast<std::size_t>(size.width) * size.height * 4);
  for (int y = 0; y < seen.height; ++y)
    std::copy_n(&canvas.pixels[static_cast<std::size_t>((seen.y + y) * canvas.size.width + seen.x) * 4], seen.width * 4,
                &cut[static_cast<std::size_t>((margin + y) * size.width + margin) * 4]);
  const Displacement moved = type->record().displacement;
  // The displacement moves the picture left and up. With sprites of 32, a canvas of 64 and a
  // displacement of 8, whole.x is -40; if the first visible column is 10 and the margin 2, the
  // figure's x is -32.
  const Rect whole{kSpriteSize - canvas.size.width - moved.x, kSpriteSize - canvas.size.height - moved.y,
                   canvas.size.width, canvas.size.height};
  return {atlas_.add(size, cut.data()), static_cast<std::int16_t>(whole.x + seen.x - margin),
          static_cast<std::int16_t>(whole.y + seen.y - margin), whole};
}

void addFigure(Quads& out, const Figure& figure, float x, float y, Color tint, std::uint8_t shader) {
  const Region& region = figure.region;
  // Figures that could not be made add nothing, so callers need not check.
  if (region.isEmpty()) return;
  const Vertex vertex = region.vertex(tint, Vertex::Sharp, shader);
  const std::size_t first = out.size();
  // All four vertices start as copies with the same tint and shader; only position and texture
  // point differ, going round from the upper left.
  out.resize(first + 4, vertex);
  const float left = x + figure.x, top = y + figure.y, right = left + region.width, bottom = top + region.height;
  const auto corner = [&](int i, float cx, float cy, int u, int v) {
    Vertex& c = out[first + i];
    c.x = cx, c.y = cy, c.u = static_cast<float>(u), c.v = static_cast<float>(v);
  };
  corner(0, left, top, vertex.left, vertex.top);
  corner(1, right, top, vertex.right, vertex.top);
  corner(2, right, bottom, vertex.right, vertex.bottom);
  corner(3, left, bottom, vertex.left, vertex.bottom);
}

}  // namespace qn
