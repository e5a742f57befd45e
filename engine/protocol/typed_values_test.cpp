/*
 * Sends values through writeTyped and readTyped and compares sizes and results, then feeds
 * hand-made bytes to the reader. The byte strings pin down the tags and the low-byte-first counts,
 * so a change of the format shows here.
 */
#include "engine/protocol/typed_values.h"

#include <gtest/gtest.h>

#include "engine/base/geometry.h"

#include "engine/base/record_keys.h"

namespace qn {
namespace {

TEST(TypedValuesTest, EachValueTakesTheSmallestForm) {
  const struct {
    Value sent;
    std::size_t size;  // with the tag
    // Given only where a value comes back in another form, as 5.0 does. A list of three letters
    // takes 3 bytes for tag and count and 6 for each entry, 21 in all.
    Value read = sent;
  } cases[] = {
      {true, 2},
      {0, 2},
      {255, 2},
      {256, 3},
      {65535, 3},
      {65536, 5},
      {4294967296, 9},
      {INT64_MAX, 9},
      {5.0, 2, 5},
      {0x1p63, 9},
      {0x1p64, 21, 1.844674407371e+19},
      {-1, 5},
      {2.5, 6},
      {-9007199254740993, 20},
      {"", 3},
      {"text", 7},
      {List{"a", "b", "c"}, 21},
      {Record(), 3},
      {Record{{"name", "Rook"}, {"more", Record{{"level", 8}}}}, 37},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.sent.asText());
    OutputMessage out;
    EXPECT_TRUE(writeTyped(out, c.sent));
    EXPECT_EQ(out.size(), c.size);
    InputMessage in(out.bytes());
    EXPECT_TRUE(readTyped(in) == c.read);
    EXPECT_EQ(in.unread(), 0u);
  }
}

TEST(TypedValuesTest, NumberKeysStayNumbers) {
  // The gap at 3 keeps this from being a list, and 4 stands beside the text "4".
  const Value table = tableOf({{1, "a"}, {2, "b"}, {4, "d"}, {3031, "gold"}, {"4", "a text"}, {-0.5, true}});
  OutputMessage out;
  writeTyped(out, table);
  InputMessage in(out.bytes());
  const Value back = readTyped(in);
  EXPECT_TRUE(back == table && back.record().isNumbered());

  OutputMessage one;
  writeTypedTable(one, tableOf({{7, true}}));
  // Count 1 in two bytes, key 7 as U8, then a true flag; no table tag in front.
  EXPECT_EQ(one.bytes(), std::string_view("\1\0\2\7\1\1", 6));
}

TEST(TypedValuesTest, WhatCannotTravelIsLeftOutAndNotCounted) {
  expectLog("Invalid data type");
  OutputMessage out;
  EXPECT_FALSE(writeTyped(out, Value()));
  EXPECT_EQ(out.size(), 0u);
  writeTypedTable(out, Record{{"a", 1}, {"b", Value()}, {"c", 3}});
  // A byte behind the table: had the count included the entry left out, the reader would run into
  // it.
  out.add(std::uint8_t{77});
  InputMessage in(out.bytes());
  EXPECT_TRUE(readTypedTable(in) == Value(Record{{"a", 1}, {"c", 3}}));
  EXPECT_EQ(in.get<std::uint8_t>(), 77);
}

TEST(TypedValuesTest, StrangeBytesAreNoMessage) {
  const auto read = [](std::string_view bytes) {
    InputMessage in(bytes);
    return readTyped(in);
  };
  // A flag is true for any byte but 0.
  EXPECT_TRUE(read(std::string_view("\1\7", 2)) == Value(true));
  EXPECT_TRUE(read(std::string_view("\6\3\0abc", 6)).isNone());
  EXPECT_THROW(read("\x63"), BrokenMessage);
  // Announces 65535 entries and then ends.
  EXPECT_THROW(read(std::string_view("\x8\xFF\xFF", 3)), BrokenMessage);
  // A key that comes again replaces its value.
  EXPECT_TRUE(read(std::string_view("\x8\2\0\7\1\0k\2\1\7\1\0k\2\2", 15)) == Value(Record{{"k", 2}}));
  // Tables in tables in tables.
  std::string deep;
  // Five bytes open one more table: the tag, a count of 1 and the key 1, whose value is the next
  // table.
  for (int i = 0; i < 10'000; ++i) deep += std::string_view("\x8\1\0\2\1", 5);
  EXPECT_THROW(read(deep), BrokenMessage);
}

TEST(TypedValuesTest, ColoursAndPositionsHaveTheirOwnForm) {
  OutputMessage out;
  writeTo(out, Color{1, 2, 3, 4});
  EXPECT_EQ(out.bytes(), "\1\2\3\4");
}

}  // namespace
}  // namespace qn
