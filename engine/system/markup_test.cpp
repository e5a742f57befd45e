/*
 * Compares trees through shape, which writes one as a short text. One test reads fixed texts and
 * checks the tree they give; the other builds a tree of awkward texts and expects it back after
 * writing and reading.
 */
#include "engine/system/markup.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

/// "tag(value)[children]" of every node.
std::string shape(const MarkupNode& node) {
  std::string out;
  // A property without a value still gets its parentheses, which tells it from a child line. Line
  // numbers, indentation and isBlock do not show, so neither test notices a change in them.
  for (const MarkupNode& child : node.children) {
    if (!out.empty()) out += ' ';
    out += child.tag;
    if (child.isProperty) out += "(" + child.value + ")";
    if (!child.children.empty()) out += "[" + shape(child) + "]";
  }
  return out;
}

TEST(Markup, ReadsLinesByTheirIndentation) {
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},
      {"Button < UIButton\r\n  size: 80 20\r\n\r\n  Label\r\n    text: a: b\r\nMain",
       "Button < UIButton[size(80 20) Label[text(a: b)]] Main"},
      {"A\n     b: 1\n   c: 2\n  // d\n  # e\n  layout:\n    type: verticalBox\n  F",
       "A[b(1) c(2) layout()[type(verticalBox)] F]"},
      {"A\n\tb: 1", "A b(1)"},  // a tab is no indentation
      {"A\n  @onClick: |\n    if x then\n      # y\n\n    end\n  # no content\n\n  b: 1",
       "A[@onClick(if x then\n  # y\n\nend) b(1)]"},
      {"a: |+\n  x\n\n\nb: |-\n  x\n\nc: |", "a(x\n\n\n) b(x) c()"},
      {"\xEF\xBB\xBF"
       "A\n  b: \u00E9",
       "A[b(\xE9)]"},
      {"a: |x|\nb: \"quoted\"", "a(|x|) b(\"quoted\")"},
  };
  for (auto [text, expected] : cases) EXPECT_EQ(shape(parseMarkup(text)), expected) << text;
}

TEST(Markup, AnyTextSurvives) {
  const char* texts[] = {"",        "host:7171/a", " x ",  "# no comment", "//", "|",  "line\r\nline\n",
                         "\\\"x\"", "\\",          "\\n",  "a: b",         ":",  "\t", "{}",
                         "\"\"",    "\xE9\x80",    "\\\"", "$a < b"};
  MarkupNode root;
  for (const char* text : texts) {
    // The members are given in their order of declaration: tag, value, isProperty, line, children.
    // A new member among them would shift these lists.
    MarkupNode inner{"Child", "", false, 0, {{text, text, true}}};
    // Each text serves as tag and value of a property on two levels, and as the tag of a plain
    // child line.
    root.children.push_back({text, text, true, 0, {inner, {text}}});
  }
  EXPECT_EQ(shape(parseMarkup(writeMarkup(root))), shape(root));
}

}  // namespace
}  // namespace qn
