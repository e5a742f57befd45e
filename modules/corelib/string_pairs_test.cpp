/*
 * Checks the text form of string pairs in three ways: against a fixed text in both directions, by
 * a round trip of awkward pairs, and by reading text that is partly malformed. Together they hold
 * the writer and the reader to each other as well as to the format itself.
 */
#include "modules/corelib/string_pairs.h"

#include <gtest/gtest.h>

namespace qn::corelib {
namespace {

using Pairs = std::vector<StringPair>;

TEST(StringPairs, WriteTheFormOfTheBotsFiles) {
  const Pairs route = {{"goto", "100,200,7"}, {"extensions", "{\n  \"a\": 1"}};
  const std::string text = "goto:100,200,7\nextensions:[[\n{\n  \"a\": 1\n]]\n";
  EXPECT_EQ(encodeStringPairs(route), text);
  EXPECT_EQ(decodeStringPairs(text), route);
}

TEST(StringPairs, GiveBackWhatWasPutIn) {
  // Each pair aims at one spot where the plain form could fail, such as a key longer than the
  // limit for lines without a colon, or a value made only of line breaks. They travel as one list,
  // so a pair that reads too far would also spoil its neighbours.
  const Pairs odd = {{"a key of more than twenty characters", "1"},
                     {"", "no key"},
                     {"a:b\\c", "d:e"},
                     {"^hat", "x^y"},
                     {"two\nlines", ""},
                     {"empty", ""},
                     {"json", "[[1,2],[3]]"},
                     {"blank lines", "\n\na\n\n"},
                     {"break", "\n"},
                     {"signs", ":x\n^y\n"},
                     {"brackets", "a\nb]]c\n]]\nd\\n"},
                     {"blanks", " "}};
  EXPECT_EQ(decodeStringPairs(encodeStringPairs(odd)), odd);
}

TEST(StringPairs, SkipWhatDoesNotFit) {
  // In the second text ":x" and "^y" have no key and "short" has no value. The third has text on
  // both the opening and the closing line of a block. The fourth loses the block that never ends
  // but keeps the empty one before it.
  struct {
    const char* text;
    Pairs expected;
  } cases[] = {
      {"abcdefghijklmnopqrstuvwxy\n", {{"abcdefghijklmnopqrst", "uvwxy"}}},
      {"\n:x\nshort\n^y\nkey:value", {{"key", "value"}}},
      {"key:[[one\ntwo]]\nnext:1\n", {{"key", "one\ntwo"}, {"next", "1"}}},
      {"key:[[\n]]\nopen:[[\nfor ever", {{"key", ""}}},
      {"", {}},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(decodeStringPairs(text), expected) << text;
}

}  // namespace
}  // namespace qn::corelib
