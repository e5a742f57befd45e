/*
 * Checks the feature table around the edges of its version ranges, and the names that enums yield
 * at run time. Each dialect case builds the dialect of one version and asks it for one feature.
 * The name cases cover known members, a value without a name and an enum of flags.
 */
#include "engine/protocol/dialect.h"

#include <gtest/gtest.h>

#include "engine/protocol/enum_names.h"
#include "engine/protocol/numbers.h"

namespace qn {
namespace {

TEST(DialectTest, FeaturesFollowTheClientVersion) {
  EXPECT_EQ(Dialect::of(740).features.count(), 3u);
  // Counts the rows whose range holds 860: a new row that begins at 860 or earlier changes this
  // number, a later one does not.
  EXPECT_EQ(Dialect::of(860).features.count(), 23u);
  const struct {
    Feature feature;
    int version;
    bool on;
  } cases[] = {
      {Feature::GameSoul, 749, false},
      {Feature::GameSoul, 750, true},
      {Feature::GameAttackSeq, 860, true},
      {Feature::GamePenalityOnDeath, 860, false},
      {Feature::GameEnvironmentEffect, 1100, true},
      {Feature::GameEnvironmentEffect, 1281, false},
      {Feature::GameItemAnimationPhase, 1525, false},
      {Feature::GameTournamentPackets, 1311, true},
      {Feature::GameTournamentPackets, 1314, false},
      {Feature::GameLeechAmount, 1320, false},
      {Feature::GameForgeSkillStats, 1410, false},
      {Feature::GameCharacterSkillStats, 1410, true},
      {Feature::GameWingsAurasEffectsShader, 1525, false},
  };
  for (const auto& c : cases)
    EXPECT_EQ(Dialect::of(c.version).has(c.feature), c.on) << enumName(c.feature) << " in " << c.version;
}

TEST(EnumNamesTest, ScriptsSeeTheCodesNames) {
  EXPECT_EQ(enumName(Feature::GamePlayerMounts), "GamePlayerMounts");
  EXPECT_EQ(enumNames<Feature>().size(), 120u);  // with None
  EXPECT_EQ(enumName(NpcIcon::Hireling), "Hireling");
  EXPECT_EQ(enumName(static_cast<NpcIcon>(6)), "");
  EXPECT_EQ(enumName(PlayerState::Pz), "Pz");
  // Flags are listed from the lowest bit up, so the last entry is the highest named one.
  EXPECT_EQ(enumNames<PlayerState>().back().value, 1 << 29);
}

}  // namespace
}  // namespace qn
