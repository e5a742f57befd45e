#include "engine/protocol/messages/tasks.h"
#include "engine/things/thing_types.h"
#include "modules/game_taskboard/week.h"
#include "modules/module_test.h"

namespace qn::game_taskboard {
namespace {

struct TaskBoardTest : ModuleTest {
  TaskBoardTest() {
    ThingTypes::the().setStaticData({.races = {{1, "rat", Outfit{21}}, {2, "abcdefghijklmnopqrstu"}}});
    load({"game_taskboard"});
    play(1525);
  }
  ~TaskBoardTest() override { ThingTypes::the().setStaticData({}); }

  static std::string say(const std::string& expression) {
    return runScript("local b = modules.game_taskboard return tostring(" + expression + ")").asText();
  }
  static void run(const std::string& code) { runScript("local b = modules.game_taskboard " + code); }
};

TEST(WeekSummary, FillsTheBarBySections) {
  for (const auto& [completed, percent] :
       {std::pair{-1, 0}, {0, 0}, {1, 5}, {4, 20}, {6, 30}, {16, 80}, {17, 90}, {18, 100}, {25, 100}})
    EXPECT_EQ(progressPercent(completed), percent) << completed;
}

TEST(WeekSummary, FindsTheMultiplierFromThePoints) {
  const std::pair<WeekHeader, const char*> cases[] = {
      {{.difficulty = 2, .completedKillTasks = 3, .completedDeliveryTasks = 2, .pointsEarned = 600},
       "300  base points\nx 2 "},
      {{.difficulty = 4, .completedKillTasks = 5, .pointsEarned = 2500}, "1,000  base points\nx 3 "},
      {{.difficulty = 0, .completedKillTasks = 2, .pointsEarned = 10}, "50  base points\nx 1 "},
      {{.difficulty = 1, .pointsEarned = 900}, "0  base points\nx 1 "}};
  for (const auto& [week, part] : cases)
    EXPECT_NE(WeekSummary::of(week).pointsTooltip.find(part), std::string::npos) << part;
}

TEST_F(TaskBoardTest, WritesTheTalismansValues) {
  const std::tuple<int, event::BountyTalisman, const char*> cases[] = {
      {1, {0, 300, 5}, "Current: 2.5% Upgrade to 3.0% 5"},
      {1, {0, 200, 5}, "Current: 2.5% Upgrade to 3.0% 5"},
      {4, {0, 550, 5}, "Current: 5.0% Upgrade to 5.5% 5"},
      {4, {0, 100, 5}, "Current: 5.0% Upgrade to 6.0% 5"},
      {2, {275, 0, 0}, "Current: 2.75% MAX -"}};
  for (const auto& [index, talisman, shown] : cases) {
    server(event::BountyServerData{.talismans = std::vector(4, talisman)});
    EXPECT_EQ(say(fmt::format("table.concat({{{0}.current, {0}.buttonText, {0}.cost}}, ' ')",
                              fmt::format("b.talismans[{}]", index))),
              shown);
  }
  run("b.onBountyServerData({}, {}, {[3] = {currentValue = '400'}})");
  EXPECT_EQ(say("#b.talismans .. b.talismans[1].title .. b.talismans[1].statType"), "1More Loot2");
}

TEST_F(TaskBoardTest, TellsWholeNamesAndBearsUnknownRaces) {
  server(event::BountyServerData{.monsters = {{.raceId = 1}, {.raceId = 2}}});
  server(event::WeeklyServerData{{.difficulty = 1}, {{2}, {99}}, {{.itemId = 0}}});
  EXPECT_EQ(say("b.bountyTasks[2].name"), "Abcdefghijklmnopqrstu");
  EXPECT_EQ(say("b.weeklyMonsters[1].name"), "Abcdefghijklmnopqrstu");
  EXPECT_EQ(say("b.weeklyMonsters[2].name .. b.weeklyItems[1].itemName"), "UnknownUnknown Item");

  run("b.show()");
  const std::string look = "b.findWidget('.bounty creature'):getOutfit().type";
  EXPECT_EQ(say(look), "21");
  server(event::BountyServerData{.monsters = {{.raceId = 99}}});
  pass(60);
  EXPECT_EQ(say(look), "0");
}

TEST_F(TaskBoardTest, AsksBeforeATokenIsWasted) {
  server(event::BountyServerData{{0, 1}});
  run("b.rerollMonsters() b.claimDaily()");
  EXPECT_EQ(sent(), "sendBountyTaskAction {action: 5, argument: 0}\n");
  server(event::BountyServerData{{10, 1}});
  run("b.rerollMonsters() b.claimDaily()");
  EXPECT_EQ(sent(), "");
  ASSERT_EQ(root().children().size(), 1u);
  pass(600);
  root().children().front()->call("ok");
  EXPECT_EQ(sent(), "sendBountyTaskAction {action: 5, argument: 0}\n");
}

TEST_F(TaskBoardTest, AsksForTheWeekOnlyWhenATaskTurns) {
  server(event::WeeklyServerData{{.difficulty = 1}, {{1, 0, 3}, {1, 0, 9}}});
  const std::pair<event::WeeklyKillUpdate, bool> cases[] = {
      {{1, 2, 3, 0}, false}, {{7, 3, 3, 1}, false}, {{1, 3, 3, 1}, true}, {{1, 4, 3, 1}, false}};
  for (const auto& [update, asks] : cases) {
    server(update);
    EXPECT_EQ(sent().empty(), !asks);
  }
  EXPECT_EQ(say("b.Tracker.Weekly.slots[2].name"), "Rat");
  EXPECT_EQ(say("b.weeklyProgressPct .. ' ' .. b.weeklyMonsters[2].current"), "5 0");
}

TEST_F(TaskBoardTest, ShowsOffersWithoutALookWithoutAPreview) {
  expectLog("Mount without lookType (id=1, title=Nag)");
  expectLog("Outfit without lookType (id=2, title=Rags)");
  run("b.show() b.selectTab(b.TAB_SHOP)");
  server(event::ShopData{{{.id = 1, .title = "Nag", .offerType = 1},
                          {.id = 2, .title = "Rags", .price = 5, .offerType = 2},
                          {.id = 3, .offerType = 4, .currentPurchases = 3, .nextCost = 1200},
                          {.id = 4, .offerType = 9}}});
  pass(60);
  EXPECT_EQ(say("b.shopItems[1].previewType or b.shopItems[2].lookType or b.shopItems[4].previewType"), "nil");
  EXPECT_EQ(say("b.shopItems[3].displayPrice .. b.shopItems[3].description:match(' %d+ / 50')"), "1,200 3 / 50");
  EXPECT_EQ(say("b.shopItems[1].canAfford and not b.shopItems[2].canAfford"), "true");
}

TEST_F(TaskBoardTest, NothingMoreIsBoughtUntilTheAnswerHasCome) {
  server(event::PingBack{});  // so that it answers pings at all
  run("b.show() b.selectTab(b.TAB_SHOP)");
  server(event::ShopData{{{.id = 1, .title = "Bag", .offerType = 9}}});
  const auto canBuy = [this] {
    pass(600);
    return say("b.findWidget('.offer button'):isEnabled()");
  };
  EXPECT_EQ(canBuy(), "true");
  run("b.buyItem(1)");
  pass(600);
  root().children().back()->call("ok");
  EXPECT_EQ(canBuy(), "false");
  for (int i = 0; i < 5; ++i) server(event::PingBack{});
  EXPECT_EQ(canBuy(), "true");
}

}  // namespace
}  // namespace qn::game_taskboard
