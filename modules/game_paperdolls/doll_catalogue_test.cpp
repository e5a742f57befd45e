/*
 * Registers dolls through the script interface and checks the settings that come out, first for
 * offsets on foot and mounted, then for an override that depends on the wearer's look.
 */
#include "engine/view/paperdoll.h"
#include "modules/module_test.h"

namespace qn::game_paperdolls {
namespace {

struct DollCatalogueTest : ModuleTest {
  DollCatalogueTest() { load({"game_paperdolls"}); }
};

TEST_F(DollCatalogueTest, ReadsOffsets) {
  const struct {
    const char* config;
    bool isRiding;
    int x, y;
    bool isOnTop;
  } cases[] = {
      {"", false, 0, 0, true},
      {"offset = {4, 0, false}", false, 4, 0, false},
      {"dirOffset = {[East] = {1, 2, false}}", false, 1, 2, false},
      {"onTop = false, dirOffset = {[East] = {true}}", false, 0, 0, true},
      {"offset = {4, 5}, mountDirOffset = {[East] = {nil, nil, false}}", true, 4, 5, false},
      {"offset = {4, 5}, mountOffset = {6, 7, false}, mountDirOffset = {[East] = {}}", true, 6, 7, true},
  };
  for (const auto& c : cases) {
    // The tripled braces leave one literal pair round the config, so the first case registers an
    // empty table. Id 50 is registered anew in each round.
    runScript(fmt::format("PaperdollManager.register(50, 'x', 1, {{{}}})", c.config));
    const Paperdoll::Settings settings = Paperdolls::the().paperdollById(50)->settings;
    const Placement::Place& place = (c.isRiding ? settings.onMount : settings.onFoot).at(Direction::East);
    EXPECT_EQ(std::tie(place.x, place.y, place.isOnTop), std::tie(c.x, c.y, c.isOnTop)) << c.config;
  }
}

TEST_F(DollCatalogueTest, AnOverrideHoldsWhileTheLookIsWorn) {
  const Ref<Creature> wearer = make<Creature>();
  wearer->setOutfit({.type = 35});
  Paperdolls::dress(*wearer, {1, 99});
  ASSERT_EQ(Paperdolls::of(*wearer).size(), 1u);
  // A reference into the worn doll, so the checks after the second setOutfit read what that change
  // did to it: the factor goes from 1.7 at look 35 to 1 at look 128.
  const Paperdoll::Settings& settings = Paperdolls::of(*wearer)[0]->settings;
  EXPECT_EQ(settings.sizeFactor, 1.7);
  EXPECT_TRUE(settings.isOnlyAddon);
  wearer->setOutfit({.type = 128});
  EXPECT_EQ(settings.sizeFactor, 1);
  EXPECT_EQ(settings.onFoot.at(Direction::South).y, 0);
}

}  // namespace
}  // namespace qn::game_paperdolls
