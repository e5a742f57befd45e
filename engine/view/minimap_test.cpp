/*
 * Checks the store by itself, through files and merges, and the view through real screenshots and
 * positions. The store tests build their own maps and compare what comes back from saving, loading
 * or learning. The view tests share a fixture whose view has a map of its own, so what other tests
 * leave in the explored map does not show in it.
 */
#include <set>

#include "engine/system/test_folder.h"
#include "engine/view/minimap_view.h"
#include "engine/view/view_test.h"

namespace qn {
namespace {

using M = TestMap;

class MinimapStoreTest : public WithFiles {};

TEST_F(MinimapStoreTest, IsKeptWholeOrNotAtAll) {
  expectLog("cannot be read");
  const Ref<MinimapStore> store = make<MinimapStore>();
  store->set(M::at(32'000, 31'000, 7), {true, false, 150, 129});
  // The second square lies on another floor, so the file holds two blocks.
  store->set(M::at(5, 70, 15), {false, true, 0, 210});
  ASSERT_TRUE(store->save("/minimap.qnmm"));
  const std::string whole = *files.read("/minimap.qnmm");

  const Ref<MinimapStore> other = make<MinimapStore>();
  ASSERT_TRUE(other->load("/minimap.qnmm"));
  const auto square = other->square(M::at(32'000, 31'000, 7));
  ASSERT_TRUE(square);
  EXPECT_TRUE(square->isWalkable);
  EXPECT_FALSE(square->isPathable);
  EXPECT_EQ(square->groundSpeed, 150);
  EXPECT_EQ(square->minimapColor, 129);
  // This neighbour is in the same block as the saved square, so the block is found but the square
  // must still be unknown.
  EXPECT_FALSE(other->square(M::at(32'001, 31'000, 7)));

  // A file cut short within its last run, one without the mark, and one with a byte too many.
  // After each, the map loaded before must still be there.
  for (const std::string& broken : {whole.substr(0, whole.size() - 3), std::string("no map"), whole + "x"}) {
    files.write("/broken.qnmm", broken);
    EXPECT_FALSE(other->load("/broken.qnmm"));
    EXPECT_TRUE(other->square(M::at(5, 70, 15)));
  }
}

TEST_F(MinimapStoreTest, WhatIsShutNowIsKnownToHaveBeenFree) {
  const TestMap map;
  const Ref<MinimapStore> store = make<MinimapStore>();
  const Position door = M::at(500, 500);
  // Lays a single item on the door's square, lets the store learn it and tells whether the square
  // can be walked on and whether it was ever free.
  const auto see = [&](MinimapStore& store, std::uint16_t item) {
    M::lay(door, door, {item});
    store.learn(*world().tile(door));
    const ExploredSquare square = *store.square(door);
    return std::pair(square.isWalkable, square.wasFree);
  };
  EXPECT_EQ(see(*store, M::kBox), std::pair(false, false));  // nobody walks where there is no ground
  EXPECT_EQ(see(*store, M::kGrass), std::pair(true, true));
  EXPECT_EQ(see(*store, M::kBox), std::pair(false, true));

  const Ref<MinimapStore> other = make<MinimapStore>();  // of another client, that has only seen it closed
  EXPECT_EQ(see(*other, M::kBox), std::pair(false, false));
  // The other client's map is the newer one and knows the door, so its shut state wins, while the
  // older map adds that it was free.
  files.write("/minimap.qnmm", MinimapStore::merged(store->takeChanges(), other->takeChanges()));
  ASSERT_TRUE(other->load("/minimap.qnmm"));
  EXPECT_FALSE(other->square(door)->isWalkable);
  EXPECT_TRUE(other->square(door)->wasFree);
}

// The view covers 100 to 199 both ways, with square 500, 500 in its middle.
class MinimapViewTest : public ViewTest {
 protected:
  MinimapViewTest() {
    view = add<MinimapView>({100, 100, 100, 100});
    view->setStaticMap(true);
    view->setCameraPosition({500, 500, 7});
  }
  Ref<MinimapView> view;
};

TEST_F(MinimapViewTest, ShowsSquaresWhereAClickFindsThem) {
  view->store().set(M::at(510, 495), {true, true, 100, 180});
  // The upper left pixel of square 510, 495 at each zoom. At zoom 1 its left edge lies at 50 + 9.5
  // * 2 = 69 from the view's left, which gives 169.
  const Point corners[] = {{159, 144}, {169, 139}, {188, 128}};
  for (int zoom = 0; zoom <= 2; ++zoom) {
    view->setZoom(zoom);
    const int size = 1 << zoom;
    const Point at = corners[zoom];
    EXPECT_EQ(view->positionAt(at), M::at(510, 495)) << zoom;
    EXPECT_EQ(pixel(shot(), at.x, at.y), minimapColor(180)) << zoom;
    // One square's width further right begins square 511, which is unknown.
    EXPECT_NE(pixel(shot(), at.x + size, at.y), minimapColor(180)) << zoom;
  }
  view->setZoom(-20);
  EXPECT_EQ(view->zoom(), -5);
  EXPECT_FALSE(view->positionAt({20, 20}));
}

TEST_F(MinimapViewTest, ChildrenStayOnTheirSquares) {
  const Ref<Widget> mark = make<Widget>();
  view->addChild(mark);
  mark->setSize({10, 10});
  view->centerChild(*mark, M::at(520, 500));
  // 20 squares right of the camera at one pixel each, from the middle at 150.
  EXPECT_EQ(mark->rect().center().x, 170);
  view->setCameraPosition({510, 500, 7});
  EXPECT_EQ(mark->rect().center().x, 160);
  view->zoomIn();
  // Now 10 squares away, but two pixels each.
  EXPECT_EQ(mark->rect().center().x, 170);
  view->floorUp();
  EXPECT_FALSE(mark->rect().intersects(view->rect()));
  view->floorDown();
  EXPECT_TRUE(mark->rect().intersects(view->rect()));
}

TEST_F(MinimapViewTest, NoPictureTakesThePlaceOfOneThatIsBeingPainted) {
  // More than the store keeps, so that dropping is ordered in the middle of the loop.
  constexpr int kPictures = 2100;
  const Ref<MinimapStore> store = make<MinimapStore>();
  std::set<std::tuple<int, int, int>> places;
  for (int i = 0; i < kPictures; ++i) {
    const int x = i % 1000, y = i / 1000;
    store->set(M::at(x * MinimapStore::kBlock, y * MinimapStore::kBlock), {true, true, 100, 180});
    const Region region = store->picture(0, x, y, 7);
    places.emplace(region.page, region.x, region.y);
  }
  // The event that drops pictures cannot run inside the loop, so no place in the atlas may have
  // been given out twice.
  EXPECT_EQ(places.size(), kPictures);
}

TEST_F(MinimapViewTest, FillsWithWhatIsSeenInPlay) {
  // The explored map is shared by the whole program and may hold squares from other tests.
  MinimapStore::explored().clear();
  M::lay(M::at(100, 100), M::at(101, 100), {M::kGrass});
  EXPECT_TRUE(MinimapStore::explored().square(M::at(101, 100)));
  EXPECT_FALSE(view->store().square(M::at(101, 100)));  // this view's map is its own
  view->setStaticMap(false);
  EXPECT_TRUE(view->store().square(M::at(101, 100)));
}

}  // namespace
}  // namespace qn
