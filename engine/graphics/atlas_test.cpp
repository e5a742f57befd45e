/*
 * Checks how the atlas shares out its room, using the page count and the regions it returns. No
 * window is created, so the pixels just stay queued.
 */
#include "engine/graphics/atlas.h"

#include <gtest/gtest.h>

#include <random>

namespace qn {
namespace {

Region addPlain(Atlas& atlas, Size size) {
  return atlas.add(size, std::vector<std::uint8_t>(static_cast<std::size_t>(size.width) * size.height * 4, 255).data());
}

TEST(Atlas, PicturesNeverOverlapAlsoWhenRoomIsUsedAgain) {
  Atlas atlas(256);
  // A fixed seed repeats the same sequence in each run.
  std::mt19937 random(7);
  std::vector<Region> regions;
  for (int i = 0; i < 3000; ++i) {
    // Every third step removes a random picture. Two additions come before the first removal, so
    // the list is not empty here.
    if (i % 3 == 2) {
      std::swap(regions[random() % regions.size()], regions.back());
      atlas.remove(regions.back());
      regions.pop_back();
    } else {
      regions.push_back(addPlain(atlas, {static_cast<int>(4 + random() % 30), static_cast<int>(4 + random() % 30)}));
    }
  }
  std::vector<std::vector<bool>> taken(static_cast<std::size_t>(atlas.pageCount()), std::vector<bool>(256 * 256));
  for (const Region& region : regions)
    for (int y = region.y; y < region.y + region.height; ++y)
      for (int x = region.x; x < region.x + region.width; ++x) {
        ASSERT_TRUE(x < 256 && y < 256);
        // For a vector of bool this is a proxy, not a copy: assigning to it marks the pixel as
        // taken.
        auto pixel = taken[region.page][static_cast<std::size_t>(y * 256 + x)];
        ASSERT_FALSE(pixel);
        pixel = true;
      }
  // A page is worth its memory: the room left over stays below a half.
  EXPECT_LE(atlas.pageCount(), 14);
}

TEST(Atlas, LargePicturesHaveATextureOfTheirOwn) {
  Atlas atlas(256);
  // 100 x 100 is 10000 pixels, below the quarter page of 16384.
  EXPECT_FALSE(Atlas::isOwnTexture(addPlain(atlas, {100, 100}).page));
  const Region first = addPlain(atlas, {3290, 9}), second = addPlain(atlas, {3290, 9});
  EXPECT_TRUE(Atlas::isOwnTexture(first.page));
  EXPECT_NE(first.page, second.page);
  EXPECT_EQ(first.width, 3290);
  EXPECT_TRUE(addPlain(atlas, {0, 5}).isEmpty());
}

}  // namespace
}  // namespace qn
