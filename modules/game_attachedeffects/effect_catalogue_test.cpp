/*
 * Drives the catalogue with Lua snippets and a local player whose outfit carries the effect, then
 * checks what is attached and what the hooks have recorded. The fixture loads the module, so its
 * own effects are registered before a test begins. Tests that need a running game call play, or
 * openSession and enter where the moments before the start matter. Ids 50 and 51 are registered by
 * the tests themselves.
 */
#include "modules/game_attachedeffects/effect_catalogue.h"

#include "modules/module_test.h"

namespace qn::game_attachedeffects {
namespace {

struct EffectCatalogueTest : ModuleTest {
  EffectCatalogueTest() { load({"game_attachedeffects"}); }

  // The outfit is what attaches and detaches here: an effect of 0 takes the worn one off.
  static void wear(int lookType, int effect) {
    Outfit outfit{.type = static_cast<std::uint16_t>(lookType)};
    outfit.effects.value = static_cast<std::uint16_t>(effect);
    session().localPlayer()->setOutfit(outfit);
  }
  // Needs a player that has attachments, as the result of find is dereferenced at once.
  static const auto& worn() { return Attachments::find(*session().localPlayer())->effects(); }
};

// The place is read for East. There {true} keeps the offset and only goes on top, {12} replaces x
// and keeps y at 4, and nil keeps x at 0. Being on top for North does not carry over to East.
TEST_F(EffectCatalogueTest, ReadsOffsets) {
  const struct {
    const char* config;
    int x, y;
    bool isOnTop;
  } cases[] = {
      {"offset = {0, 0, true}", 0, 0, true},
      {"offset = {5, 0, false}, onTop = true", 5, 0, true},
      {"offset = {3, 4}, dirOffset = {[East] = {true}}", 3, 4, true},
      {"offset = {3, 4}, dirOffset = {[North] = {true}, [East] = {12}}", 12, 4, false},
      {"dirOffset = {[East] = {nil, 7, true}}", 0, 7, true},
  };
  for (const auto& c : cases) {
    // The tripled braces leave one pair around the fields, which makes them a Lua table. Each
    // round registers id 50 anew.
    runScript(fmt::format("AttachedEffectManager.register(50, 'x', 1, ThingCategoryEffect, {{{}}})", c.config));
    const Placement::Place place = AttachedEffects::the().effectById(50)->placement.at(Direction::East);
    EXPECT_EQ(std::tie(place.x, place.y, place.isOnTop), std::tie(c.x, c.y, c.isOnTop)) << c.config;
  }
}

TEST_F(EffectCatalogueTest, AnswersScripts) {
  play(1525);
  // Id 51 is refused for its category, so setting an override for it has to log this error.
  expectLog("Invalid Attached Effect ID(51)");
  // The override for type 7 gives a speed alone, yet dirOffset can still be read through it, from
  // the base config.
  runScript(R"(
    local effects, manager, config = modules.game_attachedeffects, AttachedEffectManager, {}
    assert(effects.getName(2) == "Angel Wings" and effects.getName("2") == "None" and effects.getName() == "None")
    assert(effects.getTexture(2) == nil and effects.getCategory(8) == 5 and effects.thingId(99) == "None")
    manager.register(50, "x", 1, ThingCategoryEffect, config)
    assert(manager.get(50).config == config and config.isThingConfig == false)
    manager.register(51, "refused", 1, ThingInvalidCategory, {})
    local overrides = manager.registerThingConfig(ThingCategoryCreature, 7)
    overrides:set(51, {})
    overrides:set(2, {speed = 9})
    assert(manager.getConfig(2, ThingCategoryCreature, 7).dirOffset[North][1] == 16)
    local category, lookType = manager.getDataThing(g_session.getLocalPlayer())
    assert(category == ThingCategoryCreature and lookType == g_session.getLocalPlayer():getOutfit().type))");
}

TEST_F(EffectCatalogueTest, ScriptsCannotOverwriteWhatTheEngineKeeps) {
  play(1525);
  // A plain name takes the 5 and leaves attachment and text as they were; the same name with a
  // space in front has to raise an error.
  runScript(R"(
    local player = g_session.getLocalPlayer()
    player:attachEffect(g_attachedEffects.getById(1))
    player:setText("here")
    for _, name in ipairs({"attachments", "mapMarks"}) do
      player[name] = 5
      assert(not pcall(function() player[" " .. name] = player end))
    end
    assert(#player:getAttachedEffects() == 1 and player:getText() == "here"))");
}

TEST_F(EffectCatalogueTest, WhatCameBeforeTheGameStartGetsItsOverrideAndItsHookOnce) {
  runScript(R"(
    heard = ""
    AttachedEffectManager.register(50, "x", 1, ThingCategoryEffect, {
      speed = 1, onAttach = function() heard = heard .. "base " end, onDetach = function() heard = heard .. "off " end})
    AttachedEffectManager.registerThingConfig(ThingCategoryCreature, 7):set(50, {
      speed = 3, hideOwner = true,
      onAttach = function(effect, owner, base) base(effect, owner) heard = heard .. "own " end}))");
  openSession(1525);
  enter();
  // Worn before any time passes, so that the effect is there ahead of the game's start.
  wear(7, 50);
  pass(1);
  EXPECT_EQ(worn().at(0)->speed, 3);
  EXPECT_TRUE(worn().at(0)->hidesOwner);
  // The same effect with another look: the override's speed and hiding must go, and no hook may
  // run.
  wear(8, 50);
  EXPECT_EQ(worn().at(0)->speed, 1);
  EXPECT_FALSE(worn().at(0)->hidesOwner);
  wear(8, 0);
  // A single "base own " shows that the early detaching was silent and that the override's hook
  // called the base one. The "off " comes from the last outfit.
  EXPECT_EQ(runScript("return heard").text(), "base own off ");
}

TEST_F(EffectCatalogueTest, EveryShippedEffectComesAndGoesAlsoWithoutASquare) {
  play(1525);
  for (const int lookType : {128, 618})
    for (int id = 1; id <= 11; ++id) {
      // This creature is never put on a map, so the effects have to work without a position.
      const Ref<Creature> figure = make<Creature>();
      wear(lookType, id);
      figure->setOutfit(session().localPlayer()->outfit());
      ASSERT_EQ(worn().size(), 1u) << id;
      // Ids 10 and 11 carry further effects, which are attached to the effect itself.
      if (id >= 10) {
        EXPECT_EQ(Attachments::find(*worn()[0])->effects().size(), id == 10 ? 4u : 2u);
      }
      pass(2000);
      figure->setOutfit({});
    }
}

}  // namespace
}  // namespace qn::game_attachedeffects
