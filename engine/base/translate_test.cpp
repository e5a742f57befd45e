/*
 * Checks how placeholders are filled, and how texts and numbers come out under a locale. The
 * placeholder cases call the filling directly, while the translation tests set a locale through
 * the fixture. Its TearDown removes the locale after each test, since it holds for the whole
 * program and would otherwise reach the next one.
 */
#include "engine/base/translate.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/placeholders.h"

namespace qn {
namespace {

TEST(Placeholders, TakeValuesOfAnyKind) {
  struct {
    const char* text;
    List values;
    // Null where only the length is checked: a huge width in the text must not produce a huge
    // result.
    const char* expected;
  } cases[] = {
      {"%s has %d points", {"Ann", 5}, "Ann has 5 points"},
      {"%.2f%% and %5d|%-4s|%05d|%+d", {12.345, 42, "ab", -42, 7}, "12.35% and    42|ab  |-0042|+7"},
      {"%d %s %d", {3.9, 12345678901234, "7"}, "3 12345678901234 7"},
      {"%d %x %c", {"many", 255, 65}, "many ff A"},
      {"%s and %s", {"one"}, "one and %s"},
      {"%s", {"%s%n%d"}, "%s%n%d"},  // a value is never read as a text with placeholders
      {"50% discount, 100%", {"unused"}, "50% discount, 100%"},
      {"%999999999999d|", {1}, nullptr},
  };
  for (const auto& [text, values, expected] : cases) {
    const std::string filled = fillPlaceholders(text, values);
    if (expected)
      EXPECT_EQ(filled, expected);
    else
      EXPECT_LE(filled.size(), 100u) << text;
  }
  // "%%" and the percent sign in "50% of" are no placeholders, which leaves a text, a fraction and
  // a whole number.
  EXPECT_EQ(placeholdersOf("%s won %.1f%% of 50% discount, %d"), "sfd");
}

class Translate : public testing::Test {
 protected:
  void use(const char* name, const char* decimal, const char* thousands) {
    auto locale = std::make_shared<Locale>();
    locale->name = name;
    locale->formatNumbers = true;
    locale->decimalSeperator = decimal;
    locale->thousandsSeperator = thousands;
    // One text with a translation and one known to lack it; any other text is unknown to this
    // locale.
    locale->translation = {{"%d of experience per hour", "%d Erfahrung pro Stunde"}, {"Market", std::nullopt}};
    useLocale(locale);
  }
  void TearDown() override { useLocale(nullptr); }
};

TEST_F(Translate, ShowsTheTranslationOrTheEnglishText) {
  // No locale is set yet, so the English text is filled.
  EXPECT_EQ(tr("%d of experience per hour", 500), "500 of experience per hour");
  use("de", ",", " ");
  EXPECT_EQ(tr("%d of experience per hour", 500), "500 Erfahrung pro Stunde");
  const std::size_t lines = Log::the().lines().size();
  EXPECT_EQ(tr("Market"), "Market");  // known to be missing: no complaint
  EXPECT_EQ(Log::the().lines().size(), lines);
  EXPECT_EQ(tr("Unheard %s", std::string("of")), "Unheard of");
  // The log names the key with its placeholder, not the filled text, as the key is what a
  // translation needs.
  EXPECT_EQ(Log::the().lines().back().text, "Unable to translate: \"Unheard %s\"");
}

TEST_F(Translate, WritesNumbersAsTheLanguageDoes) {
  use("en", ".", ",");
  EXPECT_EQ(tr(123), "123");
  EXPECT_EQ(tr(-1500), "-1,500");
  // The minus sign must not count as a digit, or this would be "-,123".
  EXPECT_EQ(tr(-123), "-123");
  EXPECT_EQ(tr(0.25), "0.25");
  EXPECT_EQ(tr("1000000"), "1,000,000");
  use("es", ",", ".");
  EXPECT_EQ(tr(1500.25), "1.500,25");
  // None of these is a plain number, so they come back unchanged, the empty text included.
  for (const char* text : {"12:30", "1.2.3", "-", "", "0x1000"}) EXPECT_EQ(tr(text), text);
}

}  // namespace
}  // namespace qn
