#include "engine/view/outlined_text.h"

#include <gtest/gtest.h>

#include "engine/graphics/painter.h"
#include "engine/toolkit/colored_text.h"

namespace qn {
namespace {

TEST(OutlinedText, OnlyTheLettersTakeTheColorOfTheirPiece) {
  const ColoredText colored = coloredText("{l, #ff0000}");
  Quads quads;
  Painter painter(quads);
  outlinedText(painter, TextLayout(colored.text, nullptr, 0, colored.runs), {10, 10}, {});
  ASSERT_EQ(quads.size(), 9 * 4u);  // eight times the edge, and the letter on top
  for (std::size_t i = 0; i < quads.size(); ++i) EXPECT_EQ(quads[i].color.r, i < 8 * 4 ? 0 : 255);
}

}  // namespace
}  // namespace qn
