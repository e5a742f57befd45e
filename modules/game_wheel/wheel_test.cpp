/*
 * Tests the wheel module from outside: server messages and script calls go in, and script values,
 * widgets, sent messages and the preset file are checked. The fixture loads the module but starts
 * no game, since presets are read at game start and a test may have to write the file first. Most
 * tests then call playKnight, send a wheel and act through run. A forced logout makes the module
 * write its presets, which stored reads back.
 */
#include "modules/game_wheel/wheel.h"

#include "engine/system/data.h"
#include "modules/game_wheel/export_code.h"
#include "modules/game_wheel/test_wheels.h"
#include "modules/module_test.h"

namespace qn::game_wheel {
namespace {

struct WheelModuleTest : ModuleTest {
  // One file for each character, so the wheel of kPlayer + 1 must leave it alone.
  const std::string file = fmt::format("/characterdata/{}/wheelOfDestiny.json", kPlayer);

  // No game starts here; a test that needs a preset file stores it before playKnight.
  WheelModuleTest() { load({"game_wheel"}); }
  void playKnight() {
    play(1525);
    server(event::VocationChange{Vocation::EliteKnight});
  }
  static Value run(const std::string& code) {
    // M is the module and W its published wheel table, for every snippet.
    return runScript("local M = modules.game_wheel local W = M.WheelOfDestiny " + code);
  }
  // A missing file reads as an empty record, so the result has no presets instead of failing.
  Value stored() const { return jsonDecode(Files::the().read(file).value_or("{}")).record().get("presets"); }
  static Record entry(const std::string& code, const char* name) { return {{"exportString", code}, {"name", name}}; }
  void store(const List& entries) { Files::the().write(file, jsonEncode(Record{{"presets", entries}})); }
};

TEST_F(WheelModuleTest, ThePresetFileLosesNeitherPointsNorGems) {
  const Plan plan{wheelWith(slicesOf({0})).pointInvested};
  const std::string code = exportCode(Vocation::Knight, 1000, plan, {7, kNoGem, 9, kNoGem});
  // The second entry has no name, and must come back without one.
  const List kept{entry(code, "Hunt"), Record{{"exportString", code}}};
  // The entry of another vocation and the one without a code are left out when saving; the other
  // two keep their order.
  store({entry("P0AAAA", "A paladin's"), kept[0], Record{{"name", "No code"}}, kept[1]});
  playKnight();
  // A wheel with fewer points, and without these gems, has been shown.
  event::DestinyWheel other = wheelWith({}, kPlayer + 1);
  // Ten points cannot pay for the preset's plan. Reading the presets while this wheel is shown
  // must still not trim them.
  other.points = 10;
  server(other);
  EXPECT_EQ(run("return W.loadWheelPresets()"), Value(true));
  // Logging out is what writes the file.
  session().forceLogout();
  EXPECT_EQ(stored(), Value(kept));
}

TEST_F(WheelModuleTest, TheServersWheelIsWrittenOverNoOtherPreset) {
  // Neither preset equals the server's wheel, which fills slices 15 and 14. Sharing slice 15 with
  // "Boss" must not be enough to overwrite it.
  const List kept{entry(exportCode(Vocation::Knight, 1000, {wheelWith({15}).pointInvested}, kEmptyVessels), "Boss"),
                  entry(exportCode(Vocation::Knight, 1000, {wheelWith({22}).pointInvested}, kEmptyVessels), "Hunt")};
  store(kept);
  playKnight();
  server(wheelWith({15, 14}, kPlayer));
  session().forceLogout();
  EXPECT_EQ(stored(), Value(kept));
}

TEST_F(WheelModuleTest, WhatIsPlannedOutlastsTheAnswerToAnotherRequest) {
  playKnight();
  event::DestinyWheel wheel = wheelWith({15}, kPlayer);
  wheel.atelierGems = {gemWith(0, 0, {1}), gemWith(1, 0, {2})};
  server(wheel);
  // Plans a full slice 14 and a gem for the vessel, then locks the gem. The lock is a request of
  // its own, and its answer knows nothing of the plan.
  run("M.onAddMax(14) M.loadMenu('gemMenu') M.GemAtelier.manageVessel(false) M.GemAtelier.onLockGem()");
  server(wheel);
  // Slice 15 holds 50 points and slice 14 adds 75. The planned gem 0 stays in the first vessel as
  // well.
  EXPECT_EQ(run("return W.usedPoints .. ' ' .. W.equipedGems[1]"), Value("125 0"));
}

TEST_F(WheelModuleTest, ThePresetFileWaitsWhilePointsKeepComing) {
  playKnight();
  event::DestinyWheel wheel = wheelWith({15, 14, 13}, kPlayer);
  wheel.changeState = 2;
  server(wheel);
  // 150 points at 30 ms each make 4.5 seconds without a pause, and the file must not be written in
  // that time.
  for (int point = 0; point < 150; ++point) {
    run("M.onAddOne(7)");
    pass(30);
  }
  EXPECT_FALSE(Files::the().exists(file));
  // After a quiet second the file is there, with every point in it.
  pass(1000);
  const std::string code = stored().list().at(0).record().get("exportString").text();
  EXPECT_EQ(readCodeFor(Vocation::Knight, code).value().plan[7], 150);
}

TEST_F(WheelModuleTest, ALateAnswerLeavesTheWindowHidden) {
  playKnight();
  const event::DestinyWheel wheel = wheelWith({15}, kPlayer);
  server(wheel);
  const Widget& window = root().find("wheelWindow");
  // The argument closes the window with the apply, so the answer arrives when nobody is looking.
  run("M.onWheelOfDestinyApply(true)");
  pass(300);
  // Answers the apply, and must not bring the window back.
  server(wheel);
  EXPECT_FALSE(window.isShown());
  server(wheel);  // nobody has asked for this one: the server wants it seen
  EXPECT_TRUE(window.isShown());

  // This time the window stays open after the apply, but the rename dialog takes its place.
  run("M.onWheelOfDestinyApply() W.onRenamePreset()");
  server(wheel);
  run("M.toggle()");  // the window waits behind its dialog
  server(wheel);
  EXPECT_FALSE(window.isShown());
  // The dialog outlives both messages.
  EXPECT_TRUE(root().descendantById("renamePresetWindow"));
}

TEST_F(WheelModuleTest, AHeldButtonStaysAheadOfTheAnswers) {
  playKnight();
  event::DestinyWheel wheel = wheelWith({}, kPlayer);
  wheel.changeState = 2;
  server(wheel);
  const auto pointsAfterAnswer = [&](std::uint8_t points) {
    // The message counts slices from 0 and the script's table from 1, so 14 and 15 are the same
    // slice.
    wheel.pointInvested[14] = points;
    server(wheel);
    return run("return W.pointInvested[15]");
  };
  // Three points are planned at once, and the three answers below come in one by one.
  run("M.onAddOne(15) M.onAddOne(15) M.onAddOne(15)");
  // Two requests are still unanswered, so the planned 3 stays in view although the server says 1.
  EXPECT_EQ(pointsAfterAnswer(1), Value(3));
  EXPECT_EQ(pointsAfterAnswer(2), Value(3));
  // With no request left open, the server's number holds.
  EXPECT_EQ(pointsAfterAnswer(2), Value(2));  // the last was refused
}

TEST_F(WheelModuleTest, ADamagedPresetFileIsSetAside) {
  // Cut off in the middle, so it is not valid JSON.
  Files::the().write(file, "{\"presets\": [");
  // Both messages come while the game starts, so they have to be expected beforehand.
  expectLog("wheelOfDestiny.json");
  expectLog("[wheel] Error loading wheel presets");
  playKnight();
  server(wheelWith({15}, kPlayer));
  session().forceLogout();
  // A new file with a default preset takes the old one's place.
  EXPECT_EQ(stored().list().at(0).record().get("name"), Value("Default-Preset"));
  // The damaged file is kept beside the new one, which makes two.
  EXPECT_EQ(Files::the().list(fmt::format("/characterdata/{}", kPlayer))->size(), 2u);
}

TEST_F(WheelModuleTest, WithoutAPresetItsButtonsDoNothing) {
  // The only preset belongs to another vocation, so the knight has none to choose.
  store({entry("P0AAAA", "A paladin's")});
  playKnight();
  server(wheelWith({15}, kPlayer));
  run("W.onRenamePreset() W.onDeletePreset() W.deletePreset() W.onExportPreset()");
  // Had one of the buttons opened its dialog, the window would be hidden behind it.
  EXPECT_TRUE(root().find("wheelWindow").isShown());
  run("W.showNewPreset(true)");
  // There is nothing to copy from.
  EXPECT_FALSE(root().find("copyPreset").isEnabled());
}

TEST_F(WheelModuleTest, AnotherPlayersWheelSendsNothing) {
  playKnight();
  // With money, fragments and gems at hand, a lack of means cannot be why nothing is sent.
  server(event::ResourcesBalanceChange{100'000'000, ResourceType::BankBalance});
  for (ResourceType kind : {ResourceType::GreaterFragment, ResourceType::LesserGems})
    server(event::ResourcesBalanceChange{100, kind});
  event::DestinyWheel other = wheelWith({15}, kPlayer + 1);  // even if the server allows changes
  other.atelierGems = {gemWith(0, 0, {1}), gemWith(1, 0, {2})};
  server(other);
  run(R"(M.onAddMax(14) M.onRmvMax(15) M.resetWheel() M.onWheelOfDestinyApply()
         M.loadMenu("gemMenu")
         local A = M.GemAtelier
         A.onRevealGem(nil, 0) A.onSwitchDomain() A.onLockGem() A.manageVessel(false) A.onDestroyGem()
         M.loadMenu("fragmentMenu") M.Workshop.onUpgradeModification())");
  EXPECT_EQ(sent(), "");
  // Only the server's 50 points are there, the first vessel is empty, and no preset was made for
  // the other player.
  EXPECT_EQ(run("return W.usedPoints .. ' ' .. W.equipedGems[1] .. ' ' .. #W.internalPreset"), Value("50 -1 0"));
  EXPECT_TRUE(root().find("wheelWindow").isShown());
}

TEST_F(WheelModuleTest, ScriptsMayGiveGemsByDomainAndFiltersByNumber) {
  playKnight();
  event::DestinyWheel wheel = wheelWith({15}, kPlayer);
  wheel.atelierGems = {gemWith(0, 0, {1}), gemWith(1, 0, {2, 3})};
  server(wheel);
  // The quality comes as the second argument here and as the first below. Both forms must work,
  // also while the window is hidden.
  run("M.hide() M.loadMenu('gemMenu') M.GemAtelier.onSortQuality(nil, 3)");
  EXPECT_EQ(root().find("qualitiesBox").text(), "Regular");
  run("M.GemAtelier.onSortQuality(2)");
  EXPECT_EQ(root().find("qualitiesBox").text(), "Lesser");

  run("W.create(0, 1, 1, 1, 100, 0, nil, nil, {[1] = {gemID = 4}})");
  // The key is a domain counted from 0, while the resulting list counts from 1, so gem 4 lands in
  // second place.
  EXPECT_EQ(run("return table.concat(W.equipedGems, ' ')"), Value("-1 4 -1 -1"));
  EXPECT_FALSE(root().find("wheelWindow").isShown());
  // The pattern takes the summary's first line only.
  EXPECT_EQ(run("local summary, details = M.getPassiveInfo(1) return summary:match('^%C+') .. details[2]"),
            Value("Gift of Life#3F3F3F"));
}

TEST_F(WheelModuleTest, WhatIsUnknownFromTheServerDoesNoHarm) {
  playKnight();
  event::DestinyWheel wheel = wheelWith(slicesOf({0}), kPlayer);
  wheel.changeState = 77;
  // More than the slice can hold, and it is counted as sent.
  wheel.pointInvested[14] = 255;
  wheel.pointInvested[35] = 75;  // nothing opens it
  wheel.atelierGems = {gemWith(0, 0, {999, -5, 32000}), gemWith(1, 9, {1}), gemWith(-4, 0, {1}), gemWith(2, 1, {1})};
  // gemWith takes the quality from the number of mods, so an impossible one has to be set
  // afterwards.
  wheel.atelierGems.back().gemType = 200;
  wheel.equipedGems = {2, 1, 0, 5000, -9};
  wheel.basicUpgraded = {{999, 200}, {0, 9}};
  wheel.supremeUpgraded = {{0, 255}};
  server(wheel);
  run(R"(M.toggleSummary() W.onGemVesselClick(0) W.onChangeGemButton() M.loadMenu("fragmentMenu"))");
  // The domain's 1000 points, with 255 instead of 50 in slice 15, make 1205; the 75 in slice 36
  // are dropped. Of the four gems only the first has a valid id, domain and quality.
  EXPECT_EQ(run("return W.usedPoints .. ' ' .. #W.atelierGems"), Value("1205 1"));
  EXPECT_EQ(root().find("modification0").text(), "(Unkown)");
  // An unknown change state permits no changes.
  EXPECT_FALSE(root().find("apply").isEnabled());
}

TEST_F(WheelModuleTest, EveryBoxEndsWithTheGame) {
  event::DestinyWheel wheel = wheelWith({}, kPlayer);
  wheel.atelierGems = {gemWith(0, 0, {1}), gemWith(1, 0, {2})};
  // Taken before the first game, as the measure of what each game must leave behind.
  const std::size_t before = root().children().size();
  // All five games run on the same loaded module, so a box left over from one would show in the
  // next count.
  for (const char* opening : {"M.loadMenu('gemMenu') M.GemAtelier.onDestroyGem()", "W.onExportPreset()",
                              "W.onRenamePreset()", "W.onImportPreset()", "W.onDestinyWheel(1, 0, 0, 0)"}) {
    playKnight();
    server(wheel);
    run(opening);
    EXPECT_FALSE(root().find("wheelWindow").isShown()) << opening;
    EXPECT_EQ(root().children().size(), before + 2) << opening;
    session().forceLogout();
    EXPECT_EQ(root().children().size(), before) << opening;
  }
}

}  // namespace
}  // namespace qn::game_wheel
