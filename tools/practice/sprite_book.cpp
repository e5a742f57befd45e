/*
 * Cuts pictures into square sprites and keeps equal ones once. cut goes from the lower right
 * corner to the left and up, and add returns the number that the frames store: the sprite's index
 * plus one, as 0 stands for nothing visible.
 */
#include "tools/practice/sprite_book.h"

#include <algorithm>
#include <cstring>

namespace qn::art {

std::uint32_t SpriteBook::add(const Picture& sprite) {
  if (visiblePart(sprite).isEmpty()) return 0;
  SpritePixels pixels{};
  for (int y = 0; y < kSpriteSize; ++y)
    for (int x = 0; x < kSpriteSize; ++x) {
      const Color color = sprite.get(x, y);
      // Invisible pixels stay zero, so sprites that differ only in hidden colours count as equal.
      if (color.a > 0) std::memcpy(&pixels[(y * kSpriteSize + x) * 4], &color, 4);
    }
  // The new number is used only if these pixels are unknown; map and vector must therefore grow
  // together.
  const auto [place, isNew] = numbers_.emplace(std::string(pixels.begin(), pixels.end()), sprites_.size() + 1);
  if (isNew) sprites_.push_back(pixels);
  return place->second;
}

ThingFrames cut(const std::vector<Picture>& pictures, SpriteBook& book) {
  ThingFrames frames;
  const Picture& first = pictures.at(0);
  frames.width = (first.width + kSpriteSize - 1) / kSpriteSize;
  frames.height = (first.height + kSpriteSize - 1) / kSpriteSize;
  int size = 0;
  for (const Picture& picture : pictures) {
    const Rect seen = visiblePart(picture);
    size = std::max({size, picture.width - seen.x, picture.height - seen.y});
    for (int row = 0; row < frames.height; ++row)
      for (int column = 0; column < frames.width; ++column)
        frames.sprites.value.push_back(
            book.add(cropped(picture, picture.width - (column + 1) * kSpriteSize,
                             picture.height - (row + 1) * kSpriteSize, kSpriteSize, kSpriteSize)));
  }
  frames.realSize = std::clamp(size, kSpriteSize, 255);
  return frames;
}

}  // namespace qn::art
