/*
 * Checks the painter by the vertices that it appends to a list. The tests read an upright quad's
 * corners by index: 0 is the left top one, 1 the right top one and 2 the right bottom one, so 0
 * and 2 give its extent.
 */
#include "engine/graphics/painter.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

Ref<Image> blank(Size size) {
  const std::vector<std::uint8_t> pixels(static_cast<std::size_t>(size.width) * size.height * 4, 255);
  return Image::fromPixels(size, pixels.data(), "test");
}

TEST(Painter, WhatIsCutShowsTheRestOfThePicture) {
  const auto image = blank({10, 10});
  Quads quads;
  Painter painter(quads);
  painter.setClip({5, 0, 10, 100});
  painter.image(*image, {0, 0, 20, 20});  // twice its size
  ASSERT_EQ(quads.size(), 4u);
  const Region& region = image->region();
  EXPECT_EQ(quads[0].x, 5);
  EXPECT_EQ(quads[1].x, 15);
  // Ten texels cover 20 units, half a texel for each: the cut at 5 skips 2.5 of them, and 15 falls
  // on 7.5.
  EXPECT_EQ(quads[0].u, region.x + 2.5f);
  EXPECT_EQ(quads[1].u, region.x + 7.5f);
  EXPECT_EQ(quads[2].v, region.y + 10);

  // A clip without width lets nothing through, so the count stays at the four vertices from above.
  painter.setClip({5, 0, 0, 100});
  painter.image(*image, {0, 0, 20, 20});
  painter.fill({0, 0, 20, 20}, {});
  EXPECT_EQ(quads.size(), 4u);
}

TEST(Painter, FramesFillTheirAreaAtAnySize) {
  const auto image = blank({12, 12});
  for (const Size size : {Size{100, 50}, {12, 12}, {5, 40}, {1, 1}, {3, 3}})
    for (const bool repeated : {false, true}) {
      Quads quads;
      Painter(quads).frame(*image, {7, 9, size.width, size.height}, {4, 4, 4, 4}, {}, {}, repeated);
      float area = 0;
      // A gap between the pieces makes the sum too small, an overlap too large. Three of the sizes
      // are narrower than both borders together, 8.
      for (std::size_t i = 0; i < quads.size(); i += 4)
        area += (quads[i + 2].x - quads[i].x) * (quads[i + 2].y - quads[i].y);
      EXPECT_NEAR(area, static_cast<float>(size.width * size.height), 0.01) << size.text();
    }
}

TEST(Painter, TinyTilesDoNotFloodTheBatch) {
  Quads quads;
  Painter painter(quads);
  painter.setClip({0, 0, 1000, 1000});
  painter.tiles(*blank({1, 1}), {0, 0, 1000, 1000});
  // One quad for each tile would be a million of them.
  EXPECT_EQ(quads.size(), 4u);
  quads.clear();
  painter.tiles(*blank({100, 100}), {-1'000'000, -50, 2'000'000, 200});  // far beyond the clip
  // Tile edges fall on multiples of 100 across and on -50, 50 and 150 down, so ten columns and two
  // rows meet the clip.
  EXPECT_EQ(quads.size(), 4u * 10 * 2);
}

TEST(Painter, KeptQuadsAreMovedFadedAndCut) {
  Quads kept;
  Painter(kept).fill({0, 0, 10, 10}, {10, 20, 30, 200});
  Painter(kept).rotated(*blank({10, 10}), {20, 20, 10, 10}, 45);
  Quads quads;
  Painter painter(quads);
  painter.setOpacity(0.5);
  painter.setClip({105, 0, 1000, 1000});
  painter.quads(kept, {100, 0});
  ASSERT_EQ(quads.size(), 8u);
  EXPECT_EQ(quads[0].x, 105);
  EXPECT_EQ(quads[2].x, 110);
  EXPECT_EQ(quads[0].color.a, 100);

  quads.clear();
  // The turned picture's centre is now at 20 + 5 + 100 = 125. The plain quad ends at 110 and is
  // gone altogether.
  painter.setClip({125, 0, 1000, 1000});  // through the turned picture
  painter.quads(kept, {100, 0});
  ASSERT_FALSE(quads.empty());
  for (const Vertex& vertex : quads) EXPECT_GE(vertex.x, 125);
}

}  // namespace
}  // namespace qn
