/*
 * Checks the arithmetic behind the kill bars, the sensitivity bars and the capitals of race names,
 * with tables of input and expected result and no game loaded.
 */
#include "modules/game_cyclopedia/races.h"

#include <gtest/gtest.h>

#include "modules/game_cyclopedia/tab/bestiary/creature_detail.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_cyclopedia {
namespace {

TEST(KillSegments, FillOneAfterTheOther) {
  const struct {
    std::uint32_t kills;
    KillGoals goals;
    std::array<int, 3> widths;
  } cases[] = {
      {0, {25, 100, 300}, {0, 0, 0}}, {30, {25, 100, 300}, {60, 4, 0}}, {UINT32_MAX, {25, 100, 300}, {60, 60, 60}},
      {5, {0, 0, 0}, {0, 0, 0}},      {7, {5, 5, 9}, {60, 0, 30}},      {20, {9, 5, 1}, {60, 0, 0}}};
  for (const auto& [kills, goals, widths] : cases) EXPECT_EQ(segmentWidths(60, kills, goals), widths) << kills;
}

TEST(Sensitivity, HasAWordAndABar) {
  // The margin shrinks as the percentage grows and is bounded at both ends: at -200 the slope
  // between 0 and 100 would give 85, but 65 is expected.
  const std::tuple<int, const char*, double> cases[] = {{0, "0% (immune)", 43},      {50, "50% (strong)", 32.5},
                                                        {100, "100% (neutral)", 22}, {110, "110% (weak)", 19.2},
                                                        {200, "200% (weak)", 0},     {-200, "-200% (strong)", 65}};
  for (const auto& [percent, tooltip, margin] : cases) {
    EXPECT_EQ(calculateCombatValues(percent).tooltip, tooltip);
    EXPECT_NEAR(calculateCombatValues(percent).margin, margin, 1e-9) << percent;
  }
}

// Only the start of a word is raised: the letters after the 2 stay small, and the D inside the
// last word stays large.
TEST(RaceNames, HaveACapitalInEachWord) { EXPECT_EQ(capitalizeRuns("half-orc 2nd mcDuff"), "Half-Orc 2nd McDuff"); }

}  // namespace
}  // namespace qn::game_cyclopedia
