/*
 * Checks the options together with the settings and the change signal, then the plain rules by
 * themselves. Handlers append what they hear to a string, so one comparison shows the values,
 * their order and that nothing was told twice. Where stored values matter, a test writes to the
 * settings directly and calls loadOptions, which stands for a new start of the client.
 */
#include "modules/client_options/options.h"

#include <gtest/gtest.h>

#include "engine/system/settings.h"
#include "modules/client_options/map_view_options.h"
#include "modules/client_options/option_rules.h"
#include "modules/module_test.h"

namespace qn::client_options {
namespace {

using OptionsTest = ModuleTest;

TEST_F(OptionsTest, AreKeptAndTold) {
  // The first line comes from asking for showEverything, the second from the text "loud" as a
  // volume.
  for (const char* part : {"unknown option", "soundMaster keeps its default"}) expectLog(part);
  std::string told;
  followOption(owner.get(), &Options::showFps, [&](bool on) { told += on ? "on " : "off "; });
  setOption(&Options::showFps, true);
  // It is on already, so the handler hears nothing.
  setOption("showFps", true);
  // Another option's change raises the same signal, but the handler compares names and ignores it.
  setOption("showPing", true);
  setOption("showFps", false);
  // The first "off" is followOption calling the handler at once with the default.
  EXPECT_EQ(told, "off on off ");
  EXPECT_EQ(settings().value("showPing"), Value(true));
  EXPECT_EQ(getOption("showFps"), Value(false));  // and not none
  EXPECT_TRUE(getOption("showEverything").isNone());

  // Written past the options, these three values count only from loadOptions on.
  settings().set("soundMaster", "loud");
  settings().set("moveStack", "1");
  settings().set("hudScale", 2.5);
  loadOptions();
  // A text that is no number leaves the default of 25.
  EXPECT_EQ(options().soundMaster, 25);
  EXPECT_TRUE(options().moveStack);
  EXPECT_EQ(options().hudScale, 2.5);
}

TEST_F(OptionsTest, ForceTellsOnceAndNoValueMeansOff) {
  std::string told;
  followOption(owner.get(), &Options::ambientLight, [&](int percent) { told += std::to_string(percent) + " "; });
  // This is a real change, told once by the commit although it is forced; the same call again
  // changes nothing and is told by force alone.
  setOption("ambientLight", 40, true);
  setOption("ambientLight", 40, true);
  // No value becomes 0 because the option is a number.
  setOption("ambientLight", {});
  EXPECT_EQ(told, "0 40 40 0 ");
}

TEST_F(OptionsTest, TheMouseControlsAgree) {
  const auto now = [] {
    return std::tuple(options().mouseControlMode, options().classicControl, options().smartLeftClick);
  };
  setOption(&Options::mouseControlMode, 2);
  EXPECT_EQ(now(), std::tuple(2, false, true));
  // smartLeftClick stays set underneath, which is why switching classic control off again leads
  // back to mode 2 and not to 0.
  setOption(&Options::classicControl, true);
  EXPECT_EQ(now(), std::tuple(1, true, true));
  setOption(&Options::classicControl, false);
  EXPECT_EQ(now(), std::tuple(2, false, true));
  // Choosing the mode itself clears both flags.
  setOption(&Options::mouseControlMode, 0);
  EXPECT_EQ(now(), std::tuple(0, false, false));

  settings().remove("mouseControlMode");  // as older versions kept them
  settings().set("classicControl", true);
  // With no mode stored, it is worked out from the flags.
  loadOptions();
  EXPECT_EQ(now(), std::tuple(1, true, false));
}

TEST_F(OptionsTest, OneKindOfCursorAtMost) {
  // The animated cursor is on by default, so this makes both true for a moment and the newer
  // choice wins.
  setOption(&Options::nativeCursor, true);
  EXPECT_FALSE(options().showAnimatedCursor);
  setOption(&Options::showAnimatedCursor, true);
  EXPECT_FALSE(options().nativeCursor);
  // The option that the rule switched off is stored as well, not just the one that was set.
  EXPECT_EQ(settings().value("nativeCursor"), Value(false));
}

TEST_F(OptionsTest, AGroupOfSoundsComesBackAsItWas) {
  // Off before its group goes off, so it has to come back off while healing comes back on.
  setOption(&Options::battleSoundOwnBattleSubChannelsAttack, false);
  setOption(&Options::battleSoundOwnBattlesubChannelsSpells, false);
  EXPECT_FALSE(options().battleSoundOwnBattleSoundSubChannelsHealing);
  // Weapons are not among the members of the group.
  EXPECT_TRUE(options().battleSoundOwnBattleSoundSubChannelsWeapons);
  setOption(&Options::battleSoundOwnBattlesubChannelsSpells, true);
  EXPECT_FALSE(options().battleSoundOwnBattleSubChannelsAttack);
  EXPECT_TRUE(options().battleSoundOwnBattleSoundSubChannelsHealing);

  setOption(&Options::battleSoundOwnBattlesubChannelsSpells, false);
  loadOptions();  // the next start knows only that the group is off
  setOption(&Options::battleSoundOwnBattlesubChannelsSpells, true);
  // The reload emptied what was remembered, so the members all come on.
  EXPECT_TRUE(options().battleSoundOwnBattleSoundSubChannelsHealing);
}

TEST_F(OptionsTest, AMapFollowsThem) {
  const Ref<MapView> map = make<MapView>();
  followMapOptions(*map);
  EXPECT_TRUE(map->areNamesDrawn());
  // The default of 30 percent, taken from 1.
  EXPECT_EQ(map->shadowFloorIntensity(), 0.7);
  setOption(&Options::displayNames, false);
  // The ambient light is 0 by default, below the 100 at which lights are left out.
  setOption(&Options::enableLights, true);
  EXPECT_FALSE(map->areNamesDrawn());
  EXPECT_TRUE(map->areLightsDrawn());
  // enableLights is still on; full ambient light alone stops the drawing.
  setOption(&Options::ambientLight, 100);
  EXPECT_FALSE(map->areLightsDrawn());
  setOption(&Options::floorViewMode, 99);  // as a player may write it
  // 99 is clamped to the last mode.
  EXPECT_EQ(map->floorViewMode(), FloorMode::Transparent);
  map->destroy();
}

TEST(OptionRules, TurnChoicesIntoMeasures) {
  EXPECT_EQ(scaleFactor(0), 1);
  // 3 / 2 + 0.5 is 2, while the 0 above would give 0.5 and is raised to 1.
  EXPECT_EQ(scaleFactor(3), 2);
  EXPECT_EQ(roomyScale(1920, 1061), 1.6);
  // Here the width decides, and 1173 / 1020 is just 1.15, so a rounding error must not cost a
  // step.
  EXPECT_EQ(roomyScale(1173, 800), 1.15);
  // 80 * 50 / 10,000, as both are percentages.
  EXPECT_EQ(gain(80, 50), 0.4);
  EXPECT_EQ(frameRateLimit(60), 60);
  // Negative numbers, 0 and those above 500 all mean no limit.
  for (int none : {-1, 0, 501, 600}) EXPECT_EQ(frameRateLimit(none), 0);
  // An audible master is muted to 1 whatever came before; a silent one returns to the earlier
  // volume, or to 25 if that was silent too.
  EXPECT_EQ(toggledMaster(40, 25), 1);
  EXPECT_EQ(toggledMaster(1, 40), 40);
  EXPECT_EQ(toggledMaster(0, 0), 25);
}

}  // namespace
}  // namespace qn::client_options
