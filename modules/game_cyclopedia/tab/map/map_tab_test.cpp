/*
 * Checks which store the map tab reads when only the cyclopedia module is loaded by name. Each
 * test writes a map file first and then opens the tab, since the file is read while the page is
 * being shown.
 */
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_minimap/minimap.h"
#include "modules/module_test.h"

namespace qn::game_cyclopedia {
namespace {

struct MapTabTest : ModuleTest {
  static constexpr Position kFarAway{3000, 3000, 7};

  MapTabTest() {
    // The explored map is shared by the whole process, so squares from an earlier test would
    // otherwise still be there.
    MinimapStore::explored().clear();
    load({"game_cyclopedia"});
    play(1525);
  }
  static void writeMap(const std::string& file) {
    const auto store = make<MinimapStore>();
    store->set(kFarAway, {true, true, 100, 24});
    ASSERT_TRUE(store->save(file));
  }
  static game_minimap::Minimap& open() {
    loaded<Cyclopedia>()->show("map");
    return loaded<Cyclopedia>()->ui().find<game_minimap::Minimap>("minimap");
  }
};

TEST_F(MapTabTest, WithoutTheMinimapItReadsTheExploredMapAndKeepsItsMarks) {
  writeMap("/minimap.qnmm");
  auto& map = open();
  EXPECT_TRUE(map.store().square(kFarAway));
  map.addMark(kFarAway, 3, "A star");
  // Hiding saves the marks, and the next open reads them back.
  loaded<Cyclopedia>()->hide();
  EXPECT_TRUE(open().markAt(kFarAway));
}

TEST_F(MapTabTest, AShippedMapIsShownAndNeverBecomesTheExploredOne) {
  // The number matches the version that the fixture plays, as loadMap builds the file name from
  // it.
  writeMap("/minimap1525.qnmm");
  EXPECT_TRUE(open().store().square(kFarAway));
  EXPECT_FALSE(MinimapStore::explored().square(kFarAway));
}

}  // namespace
}  // namespace qn::game_cyclopedia
