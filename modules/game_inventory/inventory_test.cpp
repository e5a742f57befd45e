/*
 * Drives the capacity text and the inventory panel through a module fixture and checks what the
 * player would see. The text cases call a plain function. The panel cases load the modules, start
 * a game with play, act through the session or the game screen, and then read the widgets.
 */
#include "modules/game_inventory/inventory.h"

#include "engine/protocol/messages/combat.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_inventory/capacity_text.h"
#include "modules/module_test.h"

namespace qn::game_inventory {
namespace {

// Decimals go first: 98.25 keeps two, 123.45 keeps one, 1500.75 none. Digits are cut and not
// rounded, and 10,000,000 stops at 9,999k.
TEST(CapacityTextTest, LosesDigitsAsItGrows) {
  const std::pair<double, const char*> cases[] = {
      {0, "0"},           {55.5, "55.5"},      {98.25, "98.25"},  {123.45, "123.4"}, {150, "150"},
      {1500.75, "1,500"}, {99999.5, "99,999"}, {100'000, "100k"}, {250'000, "250k"}, {10'000'000, "9,999k"}};
  for (const auto& [ounces, text] : cases) EXPECT_EQ(capacityText(ounces), text);
}

struct InventoryTest : ModuleTest {
  InventoryTest() { load({"client_topmenu", "game_interface", "game_mainpanel", "game_inventory"}); }
  static Widget& panel() { return loaded<Inventory>()->ui(); }
};

TEST_F(InventoryTest, BoxesFollowTheModesAndAskForNothing) {
  play(1525);
  session().send(request::SetSafeFight{false});
  session().send(request::SetPVPMode{PvpMode::RedFist});
  // One line for each of the two requests made here. A box that answered its own ticking with a
  // request would raise the count.
  EXPECT_EQ(std::ranges::count(sent(), '\n'), 2);
  for (Widget* box : panel().descendantsById("pvp")) EXPECT_TRUE(box->isChecked());
  EXPECT_TRUE(panel().find("redFistBox").isChecked());
  EXPECT_FALSE(panel().find("whiteDoveBox").isChecked());
}

TEST_F(InventoryTest, KeptModesThatAreNoneAreNotAskedFor) {
  // Each mode is judged by itself: 9 and "x" fall back to the defaults, while chase mode 1 is
  // taken.
  settings().set("LastCombatControls", Record{{"", Record{{"fightMode", 9}, {"chaseMode", 1}, {"pvpMode", "x"}}}});
  play(1525);
  EXPECT_EQ(session().fightMode(), FightMode::Balanced);
  EXPECT_EQ(session().chaseMode(), ChaseMode::ChaseOpponent);
  EXPECT_EQ(session().pvpMode(), PvpMode::WhiteDove);
}

TEST_F(InventoryTest, CanBeHiddenOnlyOverTheFullMap) {
  play();
  GameInterface& screen = *loaded<GameInterface>();
  loaded<Inventory>()->toggle();
  EXPECT_TRUE(panel().isShown());
  screen.setViewMode(ViewMode::Full);
  pass(1);
  loaded<Inventory>()->toggle();
  EXPECT_FALSE(panel().isShown());
  screen.setViewMode(ViewMode::Framed);
  // Leaving the full map brings back a panel hidden there, in the right column.
  pass(1);
  EXPECT_TRUE(panel().isVisible());
  EXPECT_EQ(panel().parent(), &screen.mainRightPanel());
}

}  // namespace
}  // namespace qn::game_inventory
