/*
 * Checks the older file's path, the refusal of malformed lists, and the way from the older file to
 * the new one. The tests drive the real module through a game session and then look at the files,
 * so loading, editing and saving are covered together.
 */
#include "engine/system/data.h"
#include "modules/game_quickloot/quick_loot.h"
#include "modules/module_test.h"

namespace qn::game_quickloot {
namespace {

constexpr const char* kOlderFile = "/settings/ann_containers.json";

struct LootFileTest : ModuleTest {
  LootFileTest() { load({"game_quickloot"}); }
};

TEST_F(LootFileTest, IsFoundWhereOlderClientsKeptItWhateverTheName) {
  EXPECT_EQ(lootFileOf("Sir  Rowan"), "/settings/sir_rowan_containers.json");
  // Slash, backslash and control character each give an underscore, since only blanks are merged.
  // The last of the three underscores in a row belongs to the suffix.
  EXPECT_EQ(lootFileOf("../A\\\1"), "/settings/.._a___containers.json");
}

TEST_F(LootFileTest, OneOfAnotherFormGivesEmptyListsAndIsKeptAside) {
  for (const char* text : {"{", "[7]", R"({"filter": 3, "loots": [[7], []]})", R"({"filter": 1, "loots": [[7]]})",
                           R"({"filter": 1, "loots": [[7, "x"], []]})"}) {
    Files::the().write(kOlderFile, text);
    expectLog("ann_containers.json");
    play(1525);
    EXPECT_FALSE(loaded<QuickLoot>()->lootExists(7)) << text;
    EXPECT_FALSE(Files::the().exists(kOlderFile)) << text;
    session().forceLogout();
  }
}

TEST_F(LootFileTest, OutlivesTheModuleAndOnlyChangesAreSent) {
  Files::the().write(kOlderFile, R"({"filter": 2, "loots": [{}, [7, 7]]})");
  play(1525);
  loaded<QuickLoot>()->addLootList(7);
  loaded<QuickLoot>()->removeLootList(8);
  // 7 is already in the active list and 8 is in neither, so both calls end before anything is
  // sent.
  EXPECT_EQ(sent(), "");
  loaded<QuickLoot>()->addLootList(8);
  // Unloading in mid-game runs onTerminate() and through it onGameEnd(), which saves. The {} comes
  // back as [] and the doubled 7 as one.
  ModuleLoader::the().unload("game_quickloot");
  EXPECT_EQ(jsonDecode(*Files::the().read("/characterdata/1000/containers.json")),
            jsonDecode(R"({"filter": 2, "loots": [[], [7, 8]]})"));
}

}  // namespace
}  // namespace qn::game_quickloot
