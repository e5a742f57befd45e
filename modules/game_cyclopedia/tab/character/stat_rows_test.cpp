/*
 * Checks the text of the stat rows without creating widgets: the rounding and signs of
 * percentages, the wording of augments, and which headers appear for empty and filled lists.
 */
#include "modules/game_cyclopedia/tab/character/stat_rows.h"

#include <gtest/gtest.h>

namespace qn::game_cyclopedia {
namespace {

// Joins the rows into one string, so a single search checks names, values and order. A header
// shows up as a name followed by "=;".
std::string textOf(const std::vector<StatRow>& rows) {
  std::string text;
  for (const StatRow& row : rows) text += row.name + "=" + row.value + ";";
  return text;
}

TEST(StatRows, Percentages) {
  // 0.57 times 100 falls just short of 57 in floating point, so this case fails if the result is
  // cut off instead of rounded.
  for (const auto& [fraction, text] :
       {std::pair(0.05, "+ 5%"), {0.1234, "+ 12.34%"}, {0.57, "+ 57%"}, {-0.05, "-5%"}, {0.00009, "0%"}})
    EXPECT_EQ(percentText(fraction), text);
}

TEST(StatRows, Augments) {
  EXPECT_EQ(augmentText({.type = 4, .value = 2}), "-2.0s Cooldown");
  EXPECT_EQ(augmentText({.type = 2, .value = 0.1}), "+10% Base Damage");
  EXPECT_EQ(augmentText({.type = 9, .value = 3}), "+3.0 Augment Type 9");
}

TEST(StatRows, ListsBringTheirHeaders) {
  event::CyclopediaCharacterOffenceStats stats;
  // Zeros rather than an empty list, to prove that the values decide about the header.
  stats.reach.perfectShotDamage = {0, 0};
  const StatColumns bare = offenceRows(stats);
  for (const char* absent : {"Perfect Shot", "Cleave", "Accuracy", "Extra Spell"})
    EXPECT_EQ((textOf(bare.left) + textOf(bare.right)).find(absent), std::string::npos) << absent;

  stats.reach.perfectShotDamage = {0, 0, 12};
  // 1 is a known skill, while 99 is in no table and must take the fallback name.
  stats.bonus.extraDamageSpells = {{1, 4}, {99, 2}};
  const StatColumns full = offenceRows(stats);
  EXPECT_NE(textOf(full.right).find("Perfect Shot Damage Bonus=;from Range 3=+12;"), std::string::npos);
  // Extra healing comes after these rows but is empty here, so the column ends with them.
  EXPECT_TRUE(textOf(full.left).ends_with("Extra Spell Damage=;from Magic Level=4;from Fighting Skill=2;"));
}

}  // namespace
}  // namespace qn::game_cyclopedia
