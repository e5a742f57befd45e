/*
 * Checks JSON, Base64, regular expressions and random numbers, largely with tables of inputs and
 * expected results. Texts inside the program have one byte per letter, so "\xE9" stands there for
 * what JSON writes as the two bytes of UTF-8. Two tests also limit the time, since their inputs
 * are chosen to make a simple method very slow.
 */
#include "engine/system/data.h"

#include <gtest/gtest.h>

#include "engine/base/foreign_time.h"

namespace qn {
namespace {

TEST(Json, ComesBackAsItWas) {
  // text -> the same text, unless another one is given
  const std::pair<const char*, const char*> cases[] = {
      {R"({"b":[null,false,0,"",[],{}],"a":{"7":"7"}})", nullptr},
      {"1234567890123456", nullptr},
      {"-0.1", nullptr},
      {"1e+300", nullptr},
      {" 25.0 ", "25"},
      {"1e3", "1000"},
      {"18446744073709551615", "1.8446744073709552e+19"},
      {R"("\u20ac\u00e9\n\u0001\/\ud83d\ude00")", "\"\u20AC\u00E9\\n\\u0001/?\""},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
      {"\"caf\xE9 \xC3\xA9\"", "\"caf\u00E9 \u00E9\""},  // old bytes and new ones
  };
  // An escaped "/" comes back bare, and a character without a one-byte form becomes "?". For a
  // repeated name the last value wins, at the place of the first. An integer too large for 64
  // signed bits comes back as a rounded floating-point number.
  for (auto [text, expected] : cases) EXPECT_EQ(jsonEncode(jsonDecode(text)), expected ? expected : text);
  EXPECT_EQ(jsonDecode("\"\xC3\xA9\""), Value("\xE9"));
  // A record leaves out a field that is Null, here "c", while an empty record stays. In a list,
  // null is kept, as the first case above shows.
  EXPECT_EQ(jsonEncode(Record{{"a", List{1, 2}}, {"b", Record()}, {"c", Value()}}, 2),
            "{\n  \"a\": [\n    1,\n    2\n  ],\n  \"b\": {}\n}");
}

// The name "0" comes twice, so 100,001 members give 100,000 fields. Comparing each name with all
// earlier ones would take about five billion steps.
TEST(Json, ManyNamesTakeNoTime) {
  std::string text = "{\"0\":\"first\"";
  for (int i = 0; i < 100'000; ++i) text += ",\"" + std::to_string(i) + "\":0";
  const std::clock_t start = std::clock();  // other programs do not count
  EXPECT_EQ(jsonDecode(text + "}").record().size(), 100'000u);
  EXPECT_LT(std::clock() - start, 2 * CLOCKS_PER_SEC);
}

TEST(Json, FailsWithAReason) {
  // Nesting this deep must end in an exception, not in an exhausted stack.
  const std::string deep(100'000, '[');
  for (std::string_view text : {"", "{", "[1,]", "{\"a\" 1}", "tru", "1 2", "\"a", "1e999", deep.c_str()})
    EXPECT_THROW(jsonDecode(text), std::runtime_error) << text.substr(0, 20);
  EXPECT_THROW(jsonEncode(Record{{"a", make<Object>()}}), std::runtime_error);
  EXPECT_THROW(jsonEncode(0.0 / 0.0), std::runtime_error);
  EXPECT_THROW(jsonEncode(Value()), std::runtime_error);
  try {
    jsonDecode("[1,\n x]");
  } catch (const std::runtime_error& failure) {
    EXPECT_TRUE(std::string_view(failure.what()).starts_with("parse error at line 2")) << failure.what();
  }
}

TEST(Base64, TakesOnlyWhatItWrites) {
  for (std::string bytes : {"", "a", "ab", "abc", "\xFF\xFE"}) EXPECT_EQ(base64Decode(base64Encode(bytes)), bytes);
  // Two zero bytes are 16 bits: three letters of six bits, then one "=".
  EXPECT_EQ(base64Encode(std::string_view("\0\0", 2)), "AAA=");
  // Refused are incomplete groups of four, misplaced or excessive padding, blanks and the letters
  // of the URL variant.
  for (const char* text : {"A", "AAA", "A===", "AA=A", "AAA=AAAA", " AAA", "AA-_", "===="})
    EXPECT_FALSE(base64Decode(text)) << text;
}

TEST(RegexSearch, GivesEveryMatchWithItsGroups) {
  expectLog("is not valid");
  using Matches = std::vector<std::vector<std::string>>;
  // A group that took no part gives an empty text. "^" holds only at the start of the text, not
  // where the search goes on, so the second "a" of "aab" is no match. "x*" matches emptily at 0, 1
  // and at the end.
  struct Case {
    const char *text, *expression;
    Matches expected;
  } cases[] = {
      {"You see 12 gold, 3 \xE9gg", "(\\d+) ([a-z\xE9]+)", {{"12 gold", "12", "gold"}, {"3 \xE9gg", "3", "\xE9gg"}}},
      {"ab", "(x)?(b)", {{"b", "", "b"}}},
      {"aab", "^a|b", {{"a"}, {"b"}}},
      {"ab", "x*", {{""}, {""}, {""}}},
      {"a,b", "[^,]", {{"a"}, {"b"}}},
      {"Abc", "abc", {}},
      {"abc", "(", {}},
  };
  for (const Case& c : cases) EXPECT_EQ(regexSearch(c.text, c.expression), c.expected) << c.expression;
}

TEST(RegexSearch, EndsInTime) {
  allowLog("takes too long");
  const std::string text(200'000, 'a');
  const std::int64_t start = ForeignTime::ownMicros();
  // Without a "b" in the text, plain backtracking would try every way to split the letters among
  // the nested repeats.
  EXPECT_TRUE(regexSearch(text, "(a+)+b").empty());
  EXPECT_TRUE(regexSearch(text, "a.*b|a").empty());  // each of its many matches reads to the end
  EXPECT_LT(ForeignTime::ownMicros() - start, 2'000'000);
}

TEST(Random, ReachesBothEndsAndCanBeRepeated) {
  seedRandom(1);
  std::vector<int> counts(3);
  // The numbers -1 to 1 become the indexes 0 to 2. About 33 draws fall on each, and the fixed seed
  // keeps the counts the same from run to run.
  for (int i = 0; i < 100; ++i) ++counts[static_cast<std::size_t>(randomNumber(-1, 1) + 1)];
  for (int count : counts) EXPECT_GT(count, 10);
  seedRandom(7);
  const std::int64_t first = randomNumber(0, INT64_MAX);
  seedRandom(7);
  EXPECT_EQ(randomNumber(0, INT64_MAX), first);
  EXPECT_NE(randomBytes(16), randomBytes(16));
}

}  // namespace
}  // namespace qn
