/*
 * Writes sprites to memory and reads them back, then damages the bytes to see which faults the
 * constructor refuses and which ones read answers with an empty picture.
 */
#include "engine/things/sprite_file.h"

#include <gtest/gtest.h>

#include "engine/protocol/wire.h"

namespace qn {
namespace {

// Colours every so many pixels: 3 gives pixels 0, 3, 6 and so on, 1024 just the first. The others
// stay zero throughout, as the file keeps no colours of clear pixels.
SpritePixels dotted(int every) {
  SpritePixels pixels{};
  for (std::size_t i = 0; i < pixels.size(); i += 4 * every) pixels[i] = 200, pixels[i + 3] = 255;
  return pixels;
}

TEST(SpriteFile, GivesBackEverySprite) {
  const std::vector<SpritePixels> sprites = {dotted(1), dotted(3), SpritePixels{}, dotted(1024)};
  for (int version : {860, 1525}) {
    const SpriteFile file(SpriteFile::write(42, sprites, Dialect::of(version)), Dialect::of(version));
    EXPECT_EQ(file.signature(), 42u);
    ASSERT_EQ(file.size(), 4u);
    SpritePixels pixels;
    for (std::size_t i = 0; i < sprites.size(); ++i) {
      EXPECT_EQ(file.read(i + 1, pixels), i != 2);  // the third has nothing to see
      EXPECT_EQ(pixels, sprites[i]);
    }
    for (std::uint32_t unknown : {0u, 5u, 0xFFFFFFFFu}) {
      EXPECT_FALSE(file.read(unknown, pixels));
      EXPECT_EQ(pixels, SpritePixels{});
    }
  }
}

TEST(SpriteFile, DrawsNothingForBrokenSprites) {
  const Dialect dialect;
  const std::vector<SpritePixels> sprites = {dotted(1)};
  const std::string bytes = SpriteFile::write(1, sprites, dialect);
  // Eight bytes end in the middle of the table.
  EXPECT_THROW(SpriteFile(bytes.substr(0, 8), dialect), BrokenMessage);
  SpritePixels pixels;
  // The table is whole here, but the run lacks its last byte.
  EXPECT_FALSE(SpriteFile(bytes.substr(0, bytes.size() - 1), dialect).read(1, pixels));
  std::string tooMany = bytes;
  tooMany[10] = 1;  // its first run now begins a pixel later and ends beyond the sprite
  EXPECT_FALSE(SpriteFile(tooMany, dialect).read(1, pixels));
  EXPECT_EQ(pixels, SpritePixels{});
}

}  // namespace
}  // namespace qn
