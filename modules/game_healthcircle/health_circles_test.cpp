/*
 * Plays games against the loaded modules and checks what the player would see of the arcs and the
 * condition icons, and what the settings file keeps. The tests of arcs and icons send server
 * messages and find widgets by id; where icons grow or shrink they also let time pass. The last
 * two work on ConditionSettings and its file without a game.
 */
#include "modules/game_healthcircle/health_circles.h"

#include "modules/game_healthcircle/condition_settings.h"
#include "modules/module_test.h"

namespace qn::game_healthcircle {
namespace {

constexpr const char* kFile = "/settings_conditions_hud.json";

struct HealthCirclesTest : ModuleTest {
  HealthCirclesTest() { load({"game_interface", "game_healthcircle"}); }
  static Widget& part(const char* arc, const char* id = "filled") { return root().find(arc).find(id); }
  static Widget& bar() { return root().find("statusIconBar"); }
  // Gives null where the bar has no such icon, so a test can ask for its absence too. One that is
  // still shrinking counts as present.
  static Widget* icon(const std::string& name) { return bar().childById("stateicon_condition_" + name); }
};

TEST_F(HealthCirclesTest, HealthFillsAndColorsItsArc) {
  play();
  const struct {
    std::uint32_t health, maximum;
    int height;
    const char* color;
  } cases[] = {{100, 100, 200, "#00BC00"}, {929, 1000, 184, "#50A150"}, {4, 100, 8, "#910F0F"},
               {3, 100, 6, "#850C0C"},     {5, 0, 0, "#850C0C"},        {300, 100, 200, "#00BC00"}};
  // 929 of 1000 is 92 percent after rounding down, and so 184 of the 200 pixels. A maximum of 0
  // gives an empty arc, and health above its maximum a full one.
  for (const auto& [health, maximum, height, color] : cases) {
    server(event::HealthChange{health, maximum});
    EXPECT_EQ(part("healthArc").height(), height);
    EXPECT_EQ(part("healthArc", "empty").height(), 200 - height);
    EXPECT_EQ(part("healthArc").looks().imageColor, Color::parse(color));
  }
}

TEST_F(HealthCirclesTest, TheShieldShowsOnlyBesideMana) {
  play(1525);
  server(event::ManaShieldChange{40, 0});
  EXPECT_FALSE(part("manaShieldArc").isVisible());
  server(event::ManaChange{10, 20});
  EXPECT_TRUE(part("manaShieldArc").isVisible());
  // The shield was told as 40 of 0; unlike health, it is shown full with a maximum of 0.
  EXPECT_EQ(part("manaShieldArc", "empty").height(), 0);
  const Ref<Image> narrow = part("manaArc").looks().image;
  server(event::ManaShieldChange{0, 0});
  EXPECT_FALSE(part("manaShieldArc").isVisible());
  EXPECT_NE(part("manaArc").looks().image, narrow);
}

TEST_F(HealthCirclesTest, NothingOfAMonkReachesTheNextGame) {
  const auto lights = [](const char* id) { return part("monkArc", id).looks().opacity > 0; };
  for (const int next : {860, 1525}) {
    play(1525);
    server(event::VocationChange{Vocation::Monk});
    server(event::HarmonyChange{2});
    server(event::SereneChange{true});
    EXPECT_TRUE(part("monkArc").isVisible() && lights("serene") && lights("harmony2") && !lights("harmony3"));
    play(next);
    EXPECT_TRUE(part("healthArc").isVisible() && !part("monkArc").isVisible());
    // A new monk starts without the lights of the last one. After play(860) the same message
    // brings no monk arc at all.
    server(event::VocationChange{Vocation::Monk});
    EXPECT_EQ(part("monkArc").isVisible(), next == 1525);
    EXPECT_FALSE(lights("serene") || lights("harmony1"));
  }
}

TEST_F(HealthCirclesTest, TheNinthIconWaitsAndOneThatReturnsGrowsBack) {
  play(1525);
  const std::uint64_t nine = 0b111'0110'1111;  // poisoned is the first of them, freezing the eighth, dazzled the ninth
  server(event::StatesChange{nine});
  pass(300);
  EXPECT_EQ(bar().children().size(), 8 + 2);
  EXPECT_FALSE(icon("dazzled"));
  const Rect arc = root().find("healthArc").rect();
  EXPECT_EQ(bar().rect().right(), arc.x - 10);
  EXPECT_NEAR(bar().rect().center().y, arc.center().y, 1);

  const Weak<Widget> poisoned = icon("poisoned");
  const int full = poisoned->height();
  server(event::StatesChange{nine - 1});
  // Five steps have run by now, with 220, 190, 160, 130 and 100 milliseconds left. At 100 the
  // height is 100 / 220 * 1.5, about 68 percent, so the icon is lower but not yet gone.
  pass(130);
  const int shrunk = poisoned->height();
  EXPECT_TRUE(shrunk < full && icon("dazzled"));
  server(event::StatesChange{nine});
  EXPECT_NEAR(poisoned->height(), shrunk, 1);
  pass(300);
  EXPECT_EQ(poisoned->height(), full);
  EXPECT_FALSE(icon("dazzled"));
  session().forceLogout();
  EXPECT_TRUE(!poisoned && !bar().isShown());
}

TEST_F(HealthCirclesTest, HungerNeedsAFoodTimeThatWasTold) {
  runScript("ConditionsHUD.changeVisibilityInHud('condition_hungry', true)");
  play(1525);
  EXPECT_FALSE(icon("hungry"));
  server(event::RegenerationChange{0});
  EXPECT_TRUE(icon("hungry"));
  server(event::RegenerationChange{60});
  pass(300);
  EXPECT_FALSE(bar().isShown());
}

TEST_F(HealthCirclesTest, AnUntidyFileIsReadAsFarAsItMakesSenseAndKeepsForeignKeys) {
  const std::string text = R"({"ordered": ["emblem", "nonsense", "condition_Rewards", "emblem"], "showInHud": "no",
                               "visibleHud": {"emblem": true}, "later": 7})";
  Files::the().write(kFile, text);
  {
    const ConditionSettings settings;
    // The second place goes to a condition the file does not name: neither the unknown name nor
    // the repeated one takes it.
    EXPECT_THAT(std::span(settings.choices().ordered).first(2), testing::ElementsAre("emblem", "condition_poisoned"));
    EXPECT_TRUE(settings.isVisible(*conditionById("emblem"), Display::Hud));
  }
  // Neither reading the file nor the end of the object rewrites it, however untidy it is.
  EXPECT_EQ(Files::the().read(kFile), text);
  ConditionSettings().setOn(Display::Bar, false);
  EXPECT_FALSE(ConditionSettings().isOn(Display::Bar));
  EXPECT_EQ((*JsonFile<Record>(kFile)).get("later").number(), 7);
}

TEST_F(HealthCirclesTest, WhatAnotherClientHasSwitchedOffStaysOff) {
  ConditionSettings here, there;
  there.setOn(Display::Hud, false);
  // This object was read before the other switched the display off; storing its own change must
  // not bring back the old value.
  here.setTicked("emblem", Display::Bar, false);
  EXPECT_FALSE(ConditionSettings().isOn(Display::Hud));
}

}  // namespace
}  // namespace qn::game_healthcircle
