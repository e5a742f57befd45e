/*
 * Checks the wheel's tables against each other and its rules on small plans. The slice tests build
 * a Plan from lists of ids and ask about its connections; the gem tests go through every
 * vocation's mods and every tier.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "rules/wheel_gems.h"

namespace qn::wheel {
namespace {

// The second list is applied last, so an id in both ends up with a single point.
Plan planOf(const std::vector<int>& full, const std::vector<int>& lit = {}) {
  Plan plan;
  for (int id : full) plan.set(id, slice(id).maxPoints());
  for (int id : lit) plan.set(id, 1);
  return plan;
}

TEST(WheelRules, TheSlicesFitTogether) {
  Plan whole;
  for (const Slice& each : slices()) {
    whole.set(each.id, each.maxPoints());
    EXPECT_EQ(std::ranges::count(domainOrder(each.domain), each.id), 1) << each.id;
  }
  EXPECT_TRUE(whole.isSound());
  for (int domain = 0; domain < kDomains; ++domain) {
    EXPECT_EQ(whole.usedIn(domain), 1000);
    EXPECT_EQ(whole.resonance(domain), 3);
  }
  // Health and LifeMana slices hold 800 points each, and a knight gets 3 hit points for each: 1600
  // * 3 = 4800.
  const Dedications knight = whole.dedications(Vocation::Knight);
  EXPECT_EQ(std::tuple(knight.health, knight.mana, knight.capacity), std::tuple(4800, 1600, 4000));
}

// In the fifth case 9 goes around the ignored 15 by 14 and 20 to the root 21. In the last it
// crosses into the next domain by 10 to 16.
TEST(WheelRules, FullSlicesLeadToARoot) {
  const struct {
    std::vector<int> full;
    int from, ignored;
    bool reaches;
  } cases[] = {{{}, 9, 0, false},
               {{}, 15, 0, true},
               {{15, 14}, 9, 8, true},
               {{15, 14}, 9, 15, false},
               {{15, 14, 20, 21}, 9, 15, true},
               {{15, 14, 13, 7, 1}, 2, 8, true},
               {{15, 14, 13, 7, 1}, 2, 7, false},
               {{16, 10}, 9, 0, true}};
  for (const auto& [full, from, ignored, reaches] : cases)
    EXPECT_EQ(planOf(full).canReachRoot(from, ignored), reaches) << from << " without " << ignored;
}

TEST(WheelRules, NothingIsLeftHanging) {
  const Plan plan = planOf({15, 14}, {9});
  // Without 15, the lit 14 has no full way to a root; without 14, 9 still touches 15.
  EXPECT_FALSE(plan.isDispensable(15));
  EXPECT_TRUE(plan.isDispensable(14));

  EXPECT_FALSE(planOf({9, 14}, {15}).isSound()) << "they open each other, but no full root opens them";
  Plan loose = planOf({15, 14, 29});
  loose.dropUnopened();
  EXPECT_EQ(loose, planOf({15, 14}));
}

TEST(WheelRules, EachVocationHas69ModsThatCanBeToldApart) {
  for (int number = 1; number <= kVocations; ++number) {
    const auto vocation = static_cast<Vocation>(number);
    const std::vector<Mod>& mods = modsOf(vocation);
    EXPECT_EQ(mods.size(), 69u);
    EXPECT_EQ(std::ranges::count(mods, true, &Mod::supreme), 23);
    // Id 4 is the gap left where only mages have a mod.
    EXPECT_EQ(findMod(vocation, 4, true) != nullptr, vocation == Vocation::Sorcerer || vocation == Vocation::Druid);
    std::set<std::string> labels;
    for (const Mod& mod : mods) {
      EXPECT_EQ(findMod(vocation, mod.id, mod.supreme), &mod);
      EXPECT_LE(mod.id, mod.supreme ? 93 : 45) << "the sheets of icons end there";
      // Subjects must differ within 11 characters. The prefix below keeps a mastery apart from an
      // augment of the same name, such as "Divine Grenade".
      const std::string label = mod.subject.empty() ? mod.tooltip : mod.subject.substr(0, 11);
      EXPECT_TRUE(labels.insert((mod.domain < 0 ? "" : "RM ") + label).second) << label;
    }
  }
}

TEST(WheelRules, TiersRaiseValues) {
  // At the last tier a cooldown is rounded to a whole number: 0.4 * 3 = 1.2 becomes 1.
  const double plain[] = {10, 11, 12, 15}, cooldown[] = {0, 0.4, 0.8, 1};
  for (int tier = 0; tier <= kHighestTier; ++tier) {
    EXPECT_EQ(effectValue({BonusType::Defense, "", 10}, Vocation::Knight, tier), plain[tier]);
    EXPECT_EQ(effectValue({BonusType::Cooldown, "", 0.4}, Vocation::Knight, tier), cooldown[tier]);
    EXPECT_EQ(effectValue({BonusType::Defense, "", -2, true}, Vocation::Knight, tier), -2);
  }
}

}  // namespace
}  // namespace qn::wheel
