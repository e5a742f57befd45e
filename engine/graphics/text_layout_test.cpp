/*
 * Checks where lines break, that positions and points lead back to each other, and that a run
 * covers just its own bytes. A null font stands for Font::standard(), whose line height is
 * therefore the measure of the heights. Room is given as a sample text rather than a number, so
 * the cases hold for fonts of different widths.
 */
#include "engine/graphics/text_layout.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

// Which font the system has decides the widths, so they are asked from it.
int widthOf(std::string_view text) { return TextLayout(std::string(text), nullptr).size().width; }

std::vector<std::string> linesOf(const TextLayout& layout) {
  std::vector<std::string> lines;
  for (const auto& line : layout.lines()) lines.push_back(layout.text().substr(line.first, line.length));
  return lines;
}

TEST(TextLayout, WrapsBetweenWordsAndInsideLongOnes) {
  struct Case {
    const char *text, *room;  // as wide as this text
    std::vector<std::string> lines;
  };
  for (const auto& [text, room, lines] : {
           // Blanks stay at the end of the line that they close, so the expected pieces together
           // are the whole text, apart from line breaks.
           Case{"one two three", "one two", {"one two ", "three"}},
           {"one two three", "one two thre", {"one two ", "three"}},
           {"one\ntwo\n", "one two", {"one", "two", ""}},
           {"", "one", {""}},
           {"wwwwwwwwww", "wwww", {"wwww", "wwww", "ww"}},
           {"a wwwwwwwwww", "wwww", {"a ", "wwww", "wwww", "ww"}},
           {"one      two", "one", {"one      ", "two"}},  // blanks stand beyond the edge
           {"  one", "  one", {"  one"}},
           {"x", ".", {"x"}},  // a line holds one character at least
       }) {
    const TextLayout layout(text, nullptr, widthOf(room));
    EXPECT_EQ(linesOf(layout), lines) << text;
    EXPECT_EQ(layout.size().height, static_cast<int>(lines.size()) * Font::standard()->lineHeight());
    // The "." is narrower than the "x" that must stand there, so only this case may exceed its
    // room.
    if (std::string_view(room) != ".") {
      EXPECT_LE(layout.size().width, widthOf(room)) << text;
    }
  }
}

TEST(TextLayout, EveryPositionIsFoundAgainByItsPlace) {
  const std::string text = "The stage \xEF\xBF\xBD is\nreached by many \xE4 hero";
  TextLayout layout(text, nullptr, widthOf("reached by man"));
  for (double share : {0.0, 0.5, 1.0}) {
    layout.alignLines(share);
    // Steps by whole characters, as a position inside one could not be found again. One unit to
    // the right makes up for pointOf() rounding down, and three down lie within the line.
    for (std::size_t at = 0; at < text.size(); at += lengthOf(characterAt(text, at)))
      EXPECT_EQ(layout.positionAt(layout.pointOf(at) + Point{1, 3}), at) << share;
  }
  // Above, below and beside
  EXPECT_EQ(layout.positionAt({-50, -50}), 0u);
  EXPECT_EQ(layout.positionAt({10000, 10000}), text.size());
}

TEST(TextLayout, RunsHaveTheirOwnFont) {
  Ref<Font> font = Font::standard();
  const std::string text = "plain marked plain";
  // The run covers bytes 6 to 11 and names the standard font explicitly, which takes the path for
  // several fonts but must leave the width as it is.
  TextLayout layout(text, font, 0, {{6, 6, Color{255, 0, 0}, font, false, true}});
  std::string marked;
  for (TextReader reader(layout); !reader.isAtEnd(); reader.next())
    if (reader.run()) marked += static_cast<char>(reader.character());
  EXPECT_EQ(marked, "marked");
  EXPECT_EQ(layout.size().width, widthOf(text));
}

}  // namespace
}  // namespace qn
