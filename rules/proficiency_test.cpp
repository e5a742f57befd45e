/*
 * Checks how a weapon is matched to an entry, with a small made-up file, and how experience
 * becomes levels and percentages. The weapon cases go through the lookups from given ids down to
 * the last resort, so most depend on which entries the file has or lacks.
 */
#include <gtest/gtest.h>

#include "rules/proficiency_data.h"
#include "rules/proficiency_levels.h"

namespace qn {
namespace {

using namespace weapon_type;

TEST(ProficiencyData, AWeaponFindsItsEntry) {
  const std::pair<int, const char*> entries[] = {{6, "Sanguine 1H Sword"},
                                                 {15, "Wands"},
                                                 {20, "Sword 1H Cobra Blade"},
                                                 {21, "Cobra 1H Sword"},
                                                 {22, "Club Great Maul"},
                                                 {23, "Caster Oak Staff"},
                                                 {24, "Throw - Dart"},
                                                 {25, "Inferniarch 2H Distance"},
                                                 {26, "Rending Inferniarch 2H Bow"},
                                                 {27, "Axe of old Reaper"},
                                                 {2, "Any"}};
  // Neither of these two elements has an id, and they must not keep the others from being read.
  List file{"no record", Record{{"Name", "no id"}}};
  for (const auto& [id, name] : entries) file.emplace_back(Record{{"ProficiencyId", id}, {"Name", name}});
  ProficiencyData data;
  ASSERT_TRUE(data.read(file));

  // An unloaded 99 is passed over for 24, and an id of 0 leaves the choice to the name. "reaper"
  // as a sword rejects the axe entry and ends at the Sanguine sword. "mitten" matches nothing and
  // gets 2, the lowest id.
  const std::pair<WeaponFacts, int> cases[] = {
      {{{99, 24}, "cobra blade", kSword}, 24},
      {{{0}, "COBRA blade", kSword}, 20},
      {{{}, "cobra sabre"}, 21},
      {{{}, "great maul", kClub, true}, 22},
      {{{}, "oak staff", kClub}, 23},
      {{{}, "dart", kThrown}, 24},
      {{{}, "inferniarch arc", kBow}, 25},
      {{{}, "rending inferniarch arc", kCrossbow}, 26},
      {{{}, "reaper", kAxe}, 27},
      {{{}, "reaper", kSword}, 6},
      {{{}, "twig", kSword, false, {21}}, 15},
      {{{}, "mitten", kFist}, 2},
      {{}, 6},
  };
  for (const auto& [weapon, id] : cases) EXPECT_EQ(data.getProficiencyIdForItem(weapon), id) << weapon.name;

  EXPECT_FALSE(data.read("text"));
  // The failed read has dropped the entries, so neither the id nor the name helps.
  EXPECT_EQ(data.getProficiencyIdForItem({{24}, "dart", kThrown}), 6);
}

TEST(ProficiencyLadder, CountsLevelsAndShares) {
  const ProficiencyLadder seven("regular", 7), five("regular", 5), unknown("other", 7);
  EXPECT_EQ(seven.levelAt(1749), 0);
  EXPECT_EQ(seven.levelAt(1750), 1);
  EXPECT_EQ(seven.levelAt(90'000'000), 7);
  EXPECT_EQ(seven.levelAt(90'000'000, true), 9);
  EXPECT_EQ(seven.levelPercent(1749, 1), 99);
  // 1015 of 1750 is 58 percent, but in floating point the product falls just short of 58 and is
  // cut to 57.
  EXPECT_EQ(seven.levelPercent(1015, 1), 57);
  // There is no level 10, so the range starts at the last threshold and is 1 wide, with nothing of
  // it gained yet.
  EXPECT_EQ(seven.levelPercent(90'000'000, 10), 0);
  EXPECT_EQ(seven.ceilingAt(1750), 25'000);
  EXPECT_EQ(seven.ceilingAt(95'000'000), 90'000'000);
  // With five lanes, mastery is at level 7.
  EXPECT_EQ(five.ceilingAt(95'000'000), 30'000'000);
  EXPECT_EQ(five.totalPercent(15'000'000), 50);
  EXPECT_EQ(unknown.levelAt(5000), 0);
  EXPECT_EQ(unknown.ceilingAt(5000), 0);
  EXPECT_EQ(unknown.totalPercent(1), 100);
}

}  // namespace
}  // namespace qn
