/*
 * Checks the experience and stamina rules as plain functions, then the whole window in a game
 * where the test plays the server. The window tests send events and read text, colour and tooltip
 * back from the rows by id. Calling play again within a test begins another game, which shows what
 * is kept and what is dropped between games.
 */
#include "modules/game_skills/readings.h"
#include "modules/game_skills/skills_window.h"
#include "modules/module_test.h"

namespace qn::game_skills {
namespace {

// Levels 11 and 101 begin one point below a round number and level 12 on one, so a rewrite in
// other arithmetic may fail here.
TEST(ExperienceRules, LevelsBeginWhereScriptsExpectThem) {
  EXPECT_EQ(expForLevel(1), 0);
  EXPECT_EQ(expForLevel(11), 12'999);
  EXPECT_EQ(expForLevel(12), 17'600);
  EXPECT_EQ(expForLevel(101), 16'179'999);
}

// The samples lie 30 seconds apart and 30 of them are kept. With the first still there, 870 points
// in 870 seconds make 1 per second; the next sample pushes it out and leaves no gain between the
// oldest and the newest.
TEST(ExperienceRules, SpeedForgetsItsOldestSamples) {
  ExperienceSpeed speed;
  speed.sample(0, 0);
  // One sample has nothing to be compared with, so the speed is unknown rather than 0.
  EXPECT_FALSE(speed.perSecond());
  for (int i = 1; i < 30; ++i) speed.sample(870, i * 30);
  EXPECT_EQ(speed.perSecond(), 1);
  speed.sample(870, 900);
  EXPECT_EQ(speed.perSecond(), 0);
}

// At 1 point per second, 5400 points take 5400 seconds, or 1 hour and 30 minutes. At 0.0001 the
// hourly gain is 0.36, less than one point, and only the missing points are told. An unknown speed
// gives no tooltip.
TEST(ExperienceRules, TooltipSaysWhatIsKnown) {
  EXPECT_EQ(experienceTooltip(5400, 1, true), "3,600 of experience per hour\nNext level in 1 hours and 30 minutes");
  EXPECT_EQ(experienceTooltip(5400, 0.0001, true), "5,400 XP for next level");
  EXPECT_EQ(experienceTooltip(5400, {}, true), "");
  EXPECT_EQ(experienceTooltip(0, 1, false), "");
}

// The cases sit on both sides of the limits: 2400 minutes are 40 hours and 840 are 14, and one
// minute more belongs to the better stage. Only the end of each text is compared.
TEST(SkillReadings, StaminaHasItsStages) {
  const struct {
    int minutes, version;
    bool isPremium;
    const char *color, *ending;
  } cases[] = {
      {2401, 1038, true, "green", "Now you will gain 50% more experience"},
      {2401, 1038, false, "#89F013", "only 1x experience points"},
      {2400, 860, true, "orange", "player, you will gain 50% more experience"},
      {2400, 1038, true, "orange", "40 hours and 0 minutes left"},
      {841, 860, true, "orange", "14 hours and 1 minutes left"},
      {840, 860, true, "red", "gain loot from monsters"},
      {0, 860, true, "black", "experience and loot from monsters"},
  };
  for (const auto& each : cases) {
    const SkillRemark remark = staminaRemark(each.minutes, each.version, each.isPremium);
    EXPECT_EQ(remark.color, Color::parse(each.color)) << remark.tooltip;
    EXPECT_TRUE(remark.tooltip.ends_with(each.ending)) << remark.tooltip;
  }
}

struct SkillsWindowTest : ModuleTest {
  SkillsWindowTest() { load({"game_interface", "game_mainpanel", "game_skills"}); }
  static SkillsWindow& skills() { return *loaded<SkillsWindow>(); }
  static Widget& row(const char* id) { return skills().ui().find(id); }
  // A hidden row reads as "hidden", so one comparison checks both visibility and text.
  static std::string shown(const char* id) { return row(id).isShown() ? row(id).find("value").text() : "hidden"; }
  static Color color(const char* id) { return row(id).find("value").looks().color; }
  static std::string tooltip(const char* id) { return row(id).field("tooltip").text(); }
};

// Health at 29.9 percent warns while mana at exactly 30 does not. Axe fighting at 110 over a base
// of 95 is raised by 15.
TEST_F(SkillsWindowTest, ColoursWarnAndCompare) {
  play(1100);
  server(event::HealthChange{299, 1000});
  server(event::ManaChange{30, 100});
  server(event::RegenerationChange{299});
  server(event::TotalCapacityChange{1000});
  server(event::BaseCapacityChange{UINT32_MAX});
  server(event::FreeCapacityChange{200});
  server(event::SkillChange{Skill::Axe, 110, 40});
  server(event::BaseSkillChange{Skill::Axe, 95});
  server(event::SkillChange{Skill::CriticalDamage, 50});
  for (const char* id : {"health", "regenerationTime", "capacity"}) EXPECT_EQ(color(id), kAlert) << id;
  EXPECT_EQ(color("mana"), kNeutral);
  EXPECT_EQ(color("skillId3"), kRaised);
  EXPECT_EQ(tooltip("skillId3"), "95 +15");
  EXPECT_EQ(shown("regenerationTime"), "04:59");
  EXPECT_EQ(shown("skillId8"), "+50%");

  // The same kind of message is read differently in this game: 567 are hundredths of a percent
  // here, while 50 were whole percents above.
  play(1300);
  server(event::SkillChange{Skill::LifeLeechAmount, 567});
  server(event::SkillChange{Skill::Dodge, 5});
  EXPECT_EQ(shown("skillId10"), "5.67%");
  EXPECT_EQ(shown("skillId13"), "hidden");
  EXPECT_EQ(shown("skillId14"), "5");
  // The axe values of the game before must not leave their tooltip behind.
  EXPECT_EQ(tooltip("skillId3"), "");
}

// A share of 0.00005 is 0.005 percent and counts as zero, so its row stays hidden. A negative
// share keeps its own sign and gets no plus.
TEST_F(SkillsWindowTest, StatisticsShowWhatIsNotZeroAndWanted) {
  play(1525);
  server(event::ImbuementsChange{.lifeLeech = 0.125, .manaLeech = 0.00005, .critChance = 0.05, .critDamage = 0.5});
  server(event::CombatAbsorbValuesChange{{{CombatElement::Ice, -0.07}, {CombatElement::Fire, 0.57}}});
  EXPECT_EQ(shown("lifeLeech"), "+ 12.5%");
  EXPECT_EQ(shown("manaLeech"), "hidden");
  EXPECT_EQ(shown("IceResist"), "-7%");
  EXPECT_EQ(shown("fireResist"), "+ 57%");
  EXPECT_EQ(tooltip("criticalExtraDamage"), "You have a +5% chance to cause +50% extra damage.");

  runScript("modules.game_skills.onSkillsMenuAction('showOffenceStats')");
  EXPECT_EQ(shown("criticalHit"), "hidden");
  // The hidden group stays hidden in the next game, even when a value for it arrives.
  play(1525);
  server(event::ImbuementsChange{.lifeLeech = 0.25});
  EXPECT_EQ(shown("lifeLeech"), "hidden");
  EXPECT_EQ(shown("IceResist"), "hidden");
  runScript("modules.game_skills.toggleOffenceStatsVisibility()");
  // The value sent while the group was hidden has been kept and appears without another message.
  EXPECT_EQ(shown("lifeLeech"), "+ 25%");

  play(1410);
  server(event::ImbuementsChange{.lifeLeech = 0.25});
  EXPECT_EQ(shown("lifeLeech"), "hidden");
}

// Of 3600 seconds of boost, 50 minutes remain after the 10 that pass. Stamina of 2460 minutes is
// 60 above the 2400 where the bonus ends. The total is (100 + 50 + 50) times 1.5, or 300 percent.
TEST_F(SkillsWindowTest, RatesOutlastAReloadButNotTheCharacter) {
  play(1525);
  server(event::StaminaChange{2460});
  server(event::PlayerInfo{.storeExpBoostTime = 3600});
  server(event::ExperienceRateChange{ExperienceRate::Voucher, 50});
  server(event::ExperienceRateChange{ExperienceRate::XpBoost, 50});
  server(event::ExperienceRateChange{ExperienceRate::StaminaMultiplier, 150});
  pass(600'000);
  const std::string before = tooltip("xpGainRate");
  EXPECT_TRUE(
      before.ends_with("- Voucher: 50%\n- XP Boost: 50% (00:50 h remaining)\n"
                       "- Stamina multiplier: x1.5 (01:00 h remaining)"))
      << before;
  ModuleLoader::the().unload("game_skills");
  load({"game_skills"});
  pass(1);
  EXPECT_EQ(shown("xpGainRate"), "300%");
  // The new window can know the rates only from the player, since the server has not sent them
  // again.
  EXPECT_EQ(tooltip("xpGainRate"), before);
  play(1525);
  EXPECT_EQ(skills().getTotalExpRateMultiplier(), 1);
}

// A second request leaves the one open dialog. Progress of 150 percent is past the end and reads
// as 0 to go, not as a negative number.
TEST_F(SkillsWindowTest, TrainingDialogOpensOnceAndFollowsTheSkills) {
  play(1525);
  server(event::MultiOfflineTrainingDialog{});
  server(event::MultiOfflineTrainingDialog{});
  server(event::MagicLevelChange{70, 150});
  server(event::BaseMagicLevelChange{75});
  ASSERT_EQ(root().descendantsById("offlineTrainingWindow").size(), 1u);
  EXPECT_EQ(root().find("magicValue").field("tooltip").text(), "75 -5");
  EXPECT_EQ(root().find("magicBar").field("tooltip").text(), "You have 0 percent to go");
  root().find("magicButton").click();
  // Magic is sent as 5, the number that means shielding among the skills.
  EXPECT_EQ(sent(), "startOfflineTraining {skill: 5}\n");
  EXPECT_FALSE(root().descendantById("offlineTrainingWindow"));

  server(event::MultiOfflineTrainingDialog{});
  // A new game closes a dialog that was left open.
  play(1525);
  EXPECT_FALSE(root().descendantById("offlineTrainingWindow"));
}

}  // namespace
}  // namespace qn::game_skills
