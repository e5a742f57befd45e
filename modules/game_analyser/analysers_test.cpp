/*
 * Checks the analysers from outside: most tests send server messages, let held time pass and then
 * read the result through scripts or from widgets. The first two work directly on the text
 * functions and on HitMeter. Settings files have to be written before play(), because they are
 * read when the game starts.
 */
#include "modules/game_analyser/analysers.h"

#include "engine/base/held_clock.h"
#include "engine/protocol/messages/hunting.h"
#include "engine/protocol/messages/party.h"
#include "modules/game_analyser/figures.h"
#include "modules/game_analyser/hit_meter.h"
#include "modules/module_test.h"

namespace qn::game_analyser {
namespace {

// Texts cut off and don't round up: 279,999 at 300,000 an hour is just under 56 minutes and gives
// "55 minutes". 90,061 seconds are a day, an hour, a minute and a second, and the second is left
// out.
TEST(AnalyserFigures, AreWrittenAsPlayersKnowThem) {
  const std::pair<std::string, const char*> cases[] = {{formatLargeNumber(9'999'999), "9,999,999"},
                                                       {formatLargeNumber(-12'345'678), "-12,345K"},
                                                       {formatLargeNumber(345'666'000), "345KK"},
                                                       {shareText(0, 0), "0.0%"},
                                                       {timeToLevel(279'999, 300'000), "55 minutes"},
                                                       {timeToLevel(250'000, 100'000), "2h 30min"},
                                                       {timeToLevel(90, 3600), "1 minute"},
                                                       {countdownText(60), "60s"},
                                                       {countdownText(61), "00h 01min"},
                                                       {countdownText(90'061), "1d 01h 01min"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
  EXPECT_EQ(arrowOffset(500, 1000), 36);
  EXPECT_EQ(arrowOffset(2, -5), 142);
  EXPECT_EQ(numberOrZero("1e999"), 0);
}

struct AnalysersTest : ModuleTest {
  AnalysersTest() { load({"game_interface", "game_mainpanel", "game_analyser"}); }
  static Value ask(const std::string& what) { return runScript("return modules.game_analyser." + what); }
  static std::string pathOf(const std::string& file) { return fmt::format("/characterdata/{}/{}", kPlayer, file); }
};

TEST_F(AnalysersTest, RatesCountFromTheOldestHitInSight) {
  HitMeter meter(10'000);
  meter.add(100);
  // The waits add up to 0, 500, 8000, 10,000 and 10,001 ms. At 500 ms the rate is 100 and not 200,
  // so less than a second counts as one; 100 over 8 seconds is 12.5, shown as 13; one millisecond
  // past the span the hit is out of sight.
  for (const auto& [wait, rate] : {std::pair{0, 0}, {500, 100}, {7500, 13}, {2000, 10}, {1, 0}}) {
    if (wait > 0) pass(wait);
    meter.step();
    EXPECT_EQ(meter.current(), rate);
  }
  // In session mode the same hit counts again, over the whole time since it fell. An hour later it
  // is no longer kept singly, but the total still has it.
  meter.setSessionMode(true);
  meter.step();
  EXPECT_EQ(meter.current(), 10);
  pass(3'600'000);
  meter.step();
  EXPECT_EQ(meter.keptHits(), 0u);
  EXPECT_EQ(meter.total(), 100);
}

// A value of the wrong type costs only itself: the empty list leaves the gain target at 0 while
// the waste target beside it is read as 70, and entry "b" doesn't stop "a" from being tracked.
TEST_F(AnalysersTest, TakesWhatItCanFromOddFiles) {
  Files::the().write(pathOf("xpanalyser.json"), R"({"showBaseXp": true, "desiredXPGraphVisible": 3})");
  Files::the().write(pathOf("gainandwaste.json"), R"({"gainGaugeTarget": [], "wasteGaugeTarget": 70})");
  Files::the().write(pathOf("itemtracking.json"), R"({"trackedItems": {"a": {"objectType": 106}, "b": 1}})");
  play();
  EXPECT_EQ(ask("XPAnalyser:gaugeIsVisible()"), Value(false));
  EXPECT_EQ(ask("XPAnalyser:graphIsVisible()"), Value(true));
  EXPECT_EQ(ask("LootAnalyser:getTarget()").number(), 0);
  EXPECT_EQ(ask("SupplyAnalyser:getTarget()").number(), 70);
  EXPECT_EQ(ask("isInDropTracker(106)"), Value(true));
}

TEST_F(AnalysersTest, AHuntOutlivesAShortLossOfTheConnection) {
  // Plays, deals 100 damage, ends the game in the given way, waits and plays again. The result is
  // 100 if the figures were carried over and 0 if they were dropped.
  const auto damageAfter = [this](auto endGame, std::int64_t away) {
    play();
    server(event::ImpactTracker{Impact::DamageDealt, 100, CombatElement::Physical, ""});
    endGame();
    pass(away);
    play();
    return ask("HuntingAnalyser.damage").number();
  };
  const auto loseConnection = [] { session().fail("", 0); };
  EXPECT_EQ(damageAfter(loseConnection, 20'000), 100);
  EXPECT_EQ(damageAfter(loseConnection, 3'600'000), 0);
  const auto closeTheLid = [] {
    // The clock jumps before the connection fails, so only 20 seconds pass after the failure, and
    // yet the hunt must count as long over.
    HeldClock::moveWallClock(8 * 3600);
    session().fail("", 0);  // noticed when the computer wakes
  };
  EXPECT_EQ(damageAfter(closeTheLid, 20'000), 0);
  EXPECT_EQ(damageAfter([] { session().forceLogout(); }, 1000), 0);
}

TEST_F(AnalysersTest, ASessionIsAsLongAsItsFiguresCountWhenTheWallClockIsPutRight) {
  play();
  runScript("modules.game_analyser.toggleAnalysers('huntingButton')");
  pass(1'800'000);
  // The two waits make 50 minutes. Reckoned from the wall clock alone, the session would be 10
  // minutes below zero.
  HeldClock::moveWallClock(-3600);
  pass(1'200'000);
  EXPECT_EQ(root().find("session").text(), "00:50h");
}

TEST_F(AnalysersTest, SuppliesLeaveTheListAfterAnHour) {
  play();
  server(event::SupplyTracker{kSword});
  pass(1'800'000);
  server(event::SupplyTracker{kSword});
  // The first use is now 3,603 seconds old and has left; the second is 1,803 seconds old and
  // remains.
  pass(1'803'000);
  EXPECT_EQ(ask("SupplyAnalyser:getItemCount(106)").number(), 1);
}

TEST_F(AnalysersTest, FiguresBelongToTheMemberWhoseIdTheyCarry) {
  play();
  // The names come in the opposite order to the members, so pairing them by position would give
  // Ann's name to Bo's balance of 0 - 1250.
  server(event::PartyAnalyzer{60, 2, 0, {{1, 1, 10, 0, 0, 0}, {2, 1, 0, 1250, 0, 0}}, {{2, "Bo"}, {1, "Ann"}}});
  runScript("modules.game_analyser.toggleAnalysers('partyButton')");
  const Widget& rows = root().find("party");
  EXPECT_EQ(rows.children().at(0)->find("name").text(), "Bo");
  EXPECT_EQ(rows.children().at(0)->find("balance").text(), "-1,250");
}

}  // namespace
}  // namespace qn::game_analyser
