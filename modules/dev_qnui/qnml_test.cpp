/*
 * Checks that a layout survives reading and writing, that values keep their escapes, and that
 * removing a widget spares the text around it.
 */
#include "modules/dev_qnui/qnml.h"

#include <gtest/gtest.h>

// The edits themselves are tried by the self-check, which editor_test.lua runs.
namespace qn::dev_qnui {
namespace {

TEST(Qnml, WritesBackWhatItRead) {
  for (const char* text : {"", "\n", "A\n  b: 1", "A\r\n\r\n  b:1 \r\n", "\tA\n// c\n\n\n"})
    EXPECT_EQ(Qnml::parse(text).serialize(), text);
  EXPECT_EQ(Qnml::parse("A\r\nB\n").serialize(), "A\r\nB\r\n");
}

TEST(Qnml, GivesValuesAsTheyAreWritten) {
  const Qnml document = Qnml::parse("A\n  text:  \\\"one\\ntwo\" \n");
  EXPECT_EQ(properties(*document.root())[0]->value, "\\\"one\\ntwo\"");
}

TEST(Qnml, KeepsCommentsBelowAWidgetAndTakesOneBlankLine) {
  Qnml document = Qnml::parse("A\r\n\r\n\r\n  B\r\n    @c: |\r\n      // code\r\n\r\n  // note\r\n");
  EXPECT_FALSE(document.removeNode(widgetChildren(*document.root())[0]));
  EXPECT_EQ(document.serialize(), "A\r\n\r\n\r\n  // note\r\n");
}

}  // namespace
}  // namespace qn::dev_qnui
