/*
 * Checks conversions between code pages, numbers as text, the parsing of geometry and colours, and
 * the clock's calendar. The clock tests set TZ, which holds for the whole process, so each sets it
 * before it asks for a time and does not depend on the machine's zone or on the tests before it.
 */
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/geometry.h"

namespace qn {
namespace {

TEST(Text, KeepsEveryByteThatTheSystemCanShow) {
  // Takes in the five bytes that Windows-1252 leaves open; they too must survive the way there and
  // back.
  for (int byte = 1; byte < 256; ++byte) {
    const std::string text(1, static_cast<char>(byte));
    EXPECT_EQ(fromUtf8(toUtf8(text)), text) << byte;
  }
  EXPECT_EQ(toUtf8("\x80 \xE9"), "\u20AC \u00E9");
  // A whole character without a byte gives one "?", and so does a sequence cut after two of its
  // four bytes; the space behind it stays.
  EXPECT_EQ(fromUtf8("\U0001F600\xF0\x9F x"), "?? x");
  // Letters that the code page has keep their accents, such as "\xF3" and "\x8A"; the others
  // become plain.
  EXPECT_EQ(fromUtf8("Zażółć gęślą jaźń, Šťastný"), "Zaz\xF3lc gesla jazn, \x8Atastn\xFD");
  EXPECT_TRUE(equalsIgnoringCase("\xC9tude", "\xE9TUDE"));
  EXPECT_EQ(withoutAccents(fromUtf8("Jörg Müller ß × Žÿ")), fromUtf8("Jorg Muller s × Zy"));
}

TEST(Text, ReadsAndWritesNumbersWithoutTheLocale) {
  const std::pair<double, const char*> cases[] = {{25, "25"},
                                                  {0.35, "0.35"},
                                                  {-1500.25, "-1500.25"},
                                                  {1234567890123, "1234567890123"},
                                                  {1.0 / 3, "0.33333333333333"}};
  for (auto [number, text] : cases) EXPECT_EQ(numberText(number), text);
  EXPECT_EQ(toNumber(" 12 "), 12);
  for (const char* text : {"", "12a", "1,5", "nan", "inf", "--1"}) EXPECT_FALSE(toNumber(text)) << text;
  EXPECT_EQ(roundToWhole(-2.5), -3);
  EXPECT_EQ(roundToWhole(1e30), std::numeric_limits<std::int64_t>::max());
}

TEST(Geometry, ReadsAnyText) {
  EXPECT_EQ(Rect::parse("1 2 30.4 40"), (Rect{1, 2, 30, 40}));
  // A part that is no number counts as 0, and a huge one is held at the upper end.
  EXPECT_EQ(Size::parse("x 99999999999999"), (Size{0, 1'000'000'000}));
  EXPECT_EQ(Color::parse("#C0c0c0").text(), "#c0c0c0ff");
  EXPECT_EQ(Color::parse("alpha").a, 0);
  for (const char* text : {"#12", "#gggggg", "nocolour", ""}) EXPECT_FALSE(Color::isColor(text)) << text;
}

TEST(Clock, WritesTimesInEnglish) {
  setenv("TZ", "UTC", 1);
  EXPECT_EQ(formatLocalTime(0, "%a %b %d %H:%M:%S %Y"), "Thu Jan 01 00:00:00 1970");
  EXPECT_EQ(formatLocalTime(0, "%Q"), std::nullopt);
}

TEST(Clock, FollowsAChangeOfTheTimeZone) {
  // EST5 is five hours behind UTC. Going back to UTC shows that no earlier zone is kept.
  for (const auto& [zone, hour] : {std::pair{"UTC", 12}, {"EST5", 7}, {"UTC", 12}}) {
    setenv("TZ", zone, 1);
    EXPECT_EQ(calendarFields(12 * 3600).hour, hour) << zone;
  }
}

TEST(Clock, CalendarsGoOnBeyondTheMonthsEnd) {
  setenv("TZ", "UTC", 1);
  // Day 60 of January 2026 lies past its 31 days and February's 28, which leaves 1 March, a
  // Sunday, weekday 0.
  const CalendarFields day = calendarFields(secondsOf({2026, 1, 31 + 29, 23, 59, 58}));
  EXPECT_EQ(std::tuple(day.year, day.month, day.day, day.hour, day.weekday), std::tuple(2026, 3, 1, 23, 0));
}

}  // namespace
}  // namespace qn
