/*
 * Drives the stats bars through server events, options and scripts, and checks what the widgets of
 * the current layout then show. Each test gets a fresh fixture with the modules loaded, and starts
 * a game itself, because there is no layout to look into before that. Texts and visibility follow
 * the events directly, whereas sizes need a layout pass of the root first.
 */
#include "modules/game_statsbars/stats_bars.h"

#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/conditions.h"
#include "modules/module_test.h"

namespace qn::game_statsbars {
namespace {

struct StatsBarsTest : ModuleTest {
  StatsBarsTest() { load({"game_interface", "game_statsbars"}); }
  static StatsBars& bars() { return *loaded<StatsBars>(); }
  // Looks in the layout that is current at the time of the call, so ask again after a change of
  // dimension or placement. A hidden strip has no layout to search.
  static Widget& part(const char* id) { return bars().currentLayout()->find(id); }
  static std::string textOf(const char* bar) { return part(bar).find("text").text(); }
  static std::string iconsIn(const Widget& area) {
    std::string ids;
    // Cuts off the common start of the ids: "condition_burning" becomes "burning ". An id shorter
    // than that start would make substr() throw.
    for (const Ref<Widget>& icon : area.children()) ids += icon->id().substr(std::strlen("condition_")) + " ";
    return ids;
  }
};

TEST_F(StatsBarsTest, StoredChoicesSurviveAStartWithoutAGameAndNonsenseFallsBack) {
  settings().set("statsbar_dimension", "huge");
  settings().set("statsbar_placement", "bottom");
  // No game has run yet, so the module still holds "hide" for both choices. Unloading it must not
  // write that over the stored ones.
  ModuleLoader::the().unload("game_statsbars");
  EXPECT_EQ(settings().value("statsbar_dimension").asText(), "huge");
  load({"game_statsbars"});
  play();
  // The unknown "huge" gives way to the compact layout, while the valid placement beside it is
  // kept.
  EXPECT_EQ(bars().currentLayoutName(), "CompactOnBottom");

  settings().set("statsbar_dimension", "large");  // in another client
  // The module still has "compact" in use. Logging out must not store that over a value changed in
  // the meantime.
  session().forceLogout();
  EXPECT_EQ(settings().value("statsbar_dimension").asText(), "large");
}

TEST_F(StatsBarsTest, OnlyMagesHaveAShieldBar) {
  play(1525);
  server(event::VocationChange{Vocation::MasterSorcerer});
  server(event::ManaChange{300, 400});
  const struct {
    const char* dimension;
    std::uint32_t shield;
    const char* text;
  } cases[] = {
      {"default", 50, "300/400 (50/60"}, {"default", 0, "300/400 (0/60"}, {"large", 50, "50/60"}, {"large", 0, "0/0"}};
  // The default layout puts mana and shield into one text, the large one gives the shield its own.
  // At a shield of 0 the large text drops the maximum too: "0/0" instead of "0/60".
  for (const auto& [dimension, shield, text] : cases) {
    bars().updateStatsBarOption(dimension);
    server(event::ManaShieldChange{shield, 60});
    root().updateLayout();
    EXPECT_EQ(textOf("manashield"), text);
    EXPECT_EQ(part("manashield").find("bar").isVisible(), shield > 0);
    EXPECT_EQ(part("manashieldIcon").isVisible(), bars().dimension() != "large");
  }
  // Losing the shield must give the mana bar its full height and its own text back, without a new
  // layout being chosen.
  server(event::VocationChange{Vocation::EliteKnight});
  EXPECT_FALSE(part("manashield").isVisible());
  EXPECT_EQ(part("mana").height(), part("health").height());
  EXPECT_EQ(textOf("mana"), "300/400");
  server(event::ManaChange{0, 0});
  EXPECT_EQ(textOf("mana"), "0/0");
}

TEST_F(StatsBarsTest, ANarrowStripStillShowsAllOfHealthAndMana) {
  root().setSize({1020, 644});
  play(1525);
  server(event::HealthChange{19'736, 19'736});
  server(event::ManaChange{19'736, 19'736});
  const auto expectAll = [this] {
    root().updateLayout();
    for (const char* bar : {"health", "mana"})
      EXPECT_GE(part(bar).width(), part(bar).find("text").textSize().width) << part(bar).parent()->width();
  };
  // The columns stay open from round to round, so the last check runs with all three taking width
  // from the strip.
  for (auto column : {&Options::showLeftPanel, &Options::showRightExtraPanel, &Options::showLeftExtraPanel}) {
    setOption(column, true);
    expectAll();
  }
  server(event::VocationChange{Vocation::Monk});
  for (const char* dimension : {"large", "compact"}) {
    bars().updateStatsBarOption(dimension);
    expectAll();
  }
  EXPECT_NEAR(part("health").width(), part("mana").width(), 4);
  // The proficiency widgets give way when width is short, and must return once a column closes.
  EXPECT_FALSE(part("proficiencyTopBar").isShown());
  setOption(&Options::showLeftExtraPanel, false);
  root().updateLayout();
  EXPECT_TRUE(part("proficiencyTopBar").isShown());
}

TEST_F(StatsBarsTest, IconsFollowTheStatesInEveryArea) {
  play(1525);
  // States are bits: 2 is burning, and the 9 below is 1 + 8, poisoned and drunk. The area added
  // afterwards must catch up with icons that are already showing.
  server(event::StatesChange{2});
  const Ref<Widget> late = Widget::create("UIWidget", &root());
  bars().addIconArea(*late);
  EXPECT_EQ(iconsIn(*late), "burning ");
  // Bit 30 is 1073741824 and has no icon. It must be logged without holding up the other two.
  expectLog("No icon ID 1073741824 (30)");
  server(event::StatesChange{9 | 1 << 30});
  bars().updateStatsBarOption("large", "bottom");
  EXPECT_EQ(iconsIn(part("icons")), "poisoned drunk ");

  // The second call must find the icon that the first one made, so "Rewards" appears once in the
  // list.
  for (int twice = 0; twice < 2; ++twice)
    runScript("modules.game_interface.processIcon(PlayerStates.Rewards, function(icon) icon:setOn(true) end, true)");
  EXPECT_EQ(iconsIn(*late), "poisoned drunk Rewards ");
  runScript("modules.game_interface.processIcon('condition_Rewards', function(icon) icon:destroy() end)");
  EXPECT_EQ(iconsIn(*late), "poisoned drunk ");
  session().forceLogout();
  EXPECT_EQ(iconsIn(*late), "");
}

TEST_F(StatsBarsTest, HungerShowsWhileStateOrRegenerationSaysSo) {
  play(1525);
  // No regeneration left already means hungry, as 0 is not above the alert of 0. The state then
  // says the same, and still only one icon may show. At 60 seconds the state alone keeps it; once
  // that is cleared too, the icon goes.
  bars().onHungryChange(0);
  server(event::StatesChange{static_cast<std::uint64_t>(PlayerState::Hungry)});
  EXPECT_EQ(iconsIn(part("icons")), "hungry ");
  bars().onHungryChange(60);
  EXPECT_EQ(iconsIn(part("icons")), "hungry ");
  server(event::StatesChange{0});
  EXPECT_EQ(iconsIn(part("icons")), "");
}

TEST_F(StatsBarsTest, TheNextCharacterInheritsNothingOfAMonk) {
  play(1525);
  server(event::VocationChange{Vocation::Monk});
  server(event::HarmonyChange{3});
  server(event::SereneChange{true});
  EXPECT_TRUE(part("monkStats").isVisible());
  // A harmony of 3 lights the children 0 to 2, so index 2 is the last one on.
  EXPECT_TRUE(part("harmonies").children()[2]->isOn());
  EXPECT_FALSE(part("harmonies").children()[3]->isOn());
  // The new game brings no vocation, harmony or serenity event of its own here, so the bars
  // themselves must reset what the monk left.
  play(1525);
  EXPECT_FALSE(part("monkStats").isEnabled());
  EXPECT_FALSE(part("harmonies").children()[0]->isOn());
  EXPECT_FALSE(part("serene").isOn());
}

}  // namespace
}  // namespace qn::game_statsbars
