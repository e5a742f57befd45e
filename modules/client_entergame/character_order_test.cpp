/*
 * Checks the sorting of characters, the handling of pins and the wording of labels with small
 * handmade records. Records mix numbers, texts and missing fields on purpose, since the code under
 * test must accept them all. Sorted lists are compared as one joined text, which shows the whole
 * order at once.
 */
#include "modules/client_entergame/character_order.h"

#include <gtest/gtest.h>

#include "engine/base/convert.h"

namespace qn::client_entergame {
namespace {

// Joins name and world, so the two characters called "a" remain distinguishable as "aY" and "aW".
std::string namesOf(const std::vector<Record>& characters) {
  std::string names;
  for (const Record& character : characters) names += character.get("name").text() + character.get("worldName").text();
  return names;
}

TEST(CharacterOrder, EachColumnSortsBothWays) {
  // Equal names, mixed case and missing fields make the tie-breaks visible. "none" and a missing
  // level both count as 0.
  const std::vector<Record> characters = {
      {{"name", "b"}, {"worldName", "X"}, {"level", "Level 9"}, {"vocation", "Knight"}, {"main", true}},
      {{"name", "a"}, {"worldName", "Y"}, {"level", 10}, {"vocation", "druid"}, {"hidden", true}},
      {{"name", "C"}, {"worldName", "x"}, {"level", "none"}, {"vocation", "Druid"}, {"dailyreward", "0"}},
      {{"name", "a"}, {"worldName", "W"}, {"dailyreward", 1}},
  };
  PinnedCharacters nobody, some;
  some.set(characters[2], true);
  // Each row holds the order ascending, descending, and ascending with "Cx" pinned. For Status the
  // sums are bX 11, aY 101, Cx 110 and aW 111. For Level the pinned order equals the plain one,
  // because pins do not count there.
  const struct {
    CharacterColumn column;
    const char *up, *down, *upPinned;
  } cases[] = {
      {CharacterColumn::Name, "aWaYbXCx", "CxbXaYaW", "CxaWaYbX"},
      {CharacterColumn::Status, "bXaYCxaW", "aWCxaYbX", "CxbXaYaW"},
      {CharacterColumn::Level, "aWCxbXaY", "aYbXCxaW", "aWCxbXaY"},
      {CharacterColumn::Vocation, "aWaYCxbX", "bXCxaYaW", "CxaWaYbX"},
      {CharacterColumn::World, "aWbXCxaY", "aYCxbXaW", "CxaWbXaY"},
  };
  for (const auto& c : cases) {
    auto sorted = [&](bool up, const PinnedCharacters& pinned) {
      // A fresh copy each time, as sorting changes the list in place.
      std::vector<Record> list = characters;
      sortCharacters(list, {c.column, up}, pinned);
      return namesOf(list);
    };
    SCOPED_TRACE(static_cast<int>(c.column));
    EXPECT_EQ(sorted(true, nobody), c.up);
    EXPECT_EQ(sorted(false, nobody), c.down);
    EXPECT_EQ(sorted(true, some), c.upPinned);
  }
}

TEST(CharacterOrder, PinsBelongToOneWorldAndTheOlderOnesToAll) {
  const Record here{{"name", "Ann"}, {"worldName", "A"}}, there{{"name", "Ann"}, {"worldName", "B"}};
  // "Ann" is a pin of the older form with its flag as text; "Bob|A" is switched off and must
  // vanish.
  PinnedCharacters pinned(Record{{"Ann", "TRUE"}, {"Bob|A", 0}, {"Cid|A", true}});
  EXPECT_TRUE(pinned.has(here));
  EXPECT_TRUE(pinned.has(there));
  // Turns the older pin into one for world "A", so the character in "B" loses it.
  pinned.set(here, true);
  EXPECT_TRUE(pinned.has(here));
  EXPECT_FALSE(pinned.has(there));
  EXPECT_EQ(pinned.stored(), (Record{{"Ann|A", true}, {"Cid|A", true}}));
  // A record without a name leaves the pins unchanged.
  pinned.set(Record(), true);
  EXPECT_FALSE(pinned.has(Record()));
  // The list form is read too, and the number 7 in it is skipped.
  EXPECT_TRUE(PinnedCharacters(List{"Ann", 7}).has(there));
}

TEST(CharacterOrder, AccountsAndWorldsAreNamed) {
  const auto account = [](int status, int subscription, int days) {
    return accountLabel({{"status", status}, {"subStatus", subscription}, {"premDays", days}});
  };
  EXPECT_EQ(account(0, 0, 0), "Free Account");
  EXPECT_EQ(account(1, 0, 0), "Free Account (Frozen)");
  // Shows that the note on the status follows the days.
  EXPECT_EQ(account(2, 1, 12), "Premium Account (12 days left) (Suspended)");
  EXPECT_EQ(account(0, 1, 1), "Premium Account (last day)");
  EXPECT_EQ(account(0, 1, 65535), "Gratis Premium Account");
  // An unknown subscription silences the label even with a day left.
  EXPECT_EQ(account(0, 9, 1), "");

  const auto world = [](const Value& type) { return worldLabel({{"worldName", "A"}, {"pvptype", type}}); };
  EXPECT_EQ(world(2), "A\n(Hardcore PvP)");
  // A number sent as text picks the same entry of the table.
  EXPECT_EQ(world("2"), "A\n(Hardcore PvP)");
  EXPECT_EQ(world("Arena"), "A\n(Arena)");
  // Numbers outside the table and a missing type add nothing to the name.
  EXPECT_EQ(world(9), "A");
  EXPECT_EQ(world(-1), "A");
  EXPECT_EQ(world(Value()), "A");
}

}  // namespace
}  // namespace qn::client_entergame
