/*
 * Checks the minimap in a running game: explored squares, marks and zoom must survive a log-out
 * and a second client that writes the same files, and the map must show the right place while it
 * is dragged, clicked or enlarged. The fixture loads the modules, and play() enters the game,
 * which starts the loading. What was stored is then read back through the shared store, a second
 * store or a second Config.
 */
#include "modules/game_minimap/minimap.h"

#include "engine/system/files.h"
#include "engine/system/settings.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/input_router.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_minimap/day_strip.h"
#include "modules/game_minimap/explored_map.h"
#include "modules/game_minimap/minimap_window.h"
#include "modules/module_test.h"

namespace qn::game_minimap {
namespace {

// The expected numbers fit a picture 124 wide for 24 hours, of which 31 are shown. At 18:12 the
// start is 1092 * 124 / 1440 = 94, so 30 remain up to the end and 1 wraps to the front.
TEST(DayStrip, BeginsAnewAtMidnight) {
  struct Case {
    int hour, minute, start, width, wrapped;
  };
  for (const Case& c : {Case{0, 2, 0, 31, 0},
                        {6, 0, 31, 31, 0},
                        {6, 12, 32, 31, 0},
                        {18, 0, 93, 31, 0},
                        {18, 12, 94, 30, 1},
                        {23, 50, 123, 1, 30}}) {
    const DayStrip strip = dayStripAt(c.hour * 60 + c.minute);
    EXPECT_EQ(strip.start, c.start) << c.hour;
    EXPECT_EQ(strip.width, c.width) << c.hour;
    EXPECT_EQ(strip.wrapped, c.wrapped) << c.hour;
  }
}

class MinimapTest : public ModuleTest {
 protected:
  static constexpr const char* kFile = "/minimap.qnmm";

  MinimapTest() { load({"game_interface", "game_minimap"}); }
  static void play(const Position& place) {
    enter(place);
    EventLoop::the().turn();
  }
  static bool isKnown(const Position& place) { return MinimapStore::explored().square(place).has_value(); }
  static Minimap& map() { return loaded<MinimapWindow>()->minimap(); }
};

TEST_F(MinimapTest, WhatWasExploredIsThereAgain) {
  play(at(100, 100));
  EXPECT_TRUE(isKnown(at(95, 100)));
  map().addMark(at(99, 99), 3, "Home");
  // Temporary, so the list of flags at the end holds only the other one.
  map().addMark(at(98, 99), 4, "Passing", true);
  map().zoomIn();
  // As long as saveSoon waits: the mark and the new zoom are then written by one save.
  passTime(1000);
  EXPECT_EQ(settings().node("Minimap").get("zoom"), Value(2));  // also when the client never comes to the game's end
  session().forceLogout();
  session().open([](const OutputMessage&) {});
  play(at(300, 300));
  EXPECT_TRUE(isKnown(at(95, 100)));
  EXPECT_TRUE(isKnown(at(300, 300)));
  EXPECT_EQ(map().zoom(), 2);
  EXPECT_EQ(map().markAt(at(99, 99))->data().description, "Home");
  EXPECT_EQ(settings().node("Minimap").get("flags").list().size(), 1u);
}

TEST_F(MinimapTest, TwoClientsKeepWhatBothHaveExplored) {
  play(at(100, 100));
  const Ref<MinimapStore> other = make<MinimapStore>();
  // The other client writes these squares after this one has loaded its map, so the later save has
  // to merge them in.
  for (const Position& place : {at(900, 900), at(130, 100)}) other->set(place, {true, true, 100, 30});
  ASSERT_TRUE(other->save(kFile));
  session().forceLogout();
  saveExploredMap();
  ASSERT_TRUE(other->load(kFile));
  for (const Position& place : {at(95, 100), at(130, 100), at(900, 900)}) EXPECT_TRUE(other->square(place));
}

TEST_F(MinimapTest, ExploringIsSavedDuringTheGame) {
  play(at(100, 100));
  saveExploredMapInBackground();
  const Ref<MinimapStore> file = make<MinimapStore>();
  ASSERT_TRUE(turnUntil([&] { return file->load(kFile); }));
  MinimapStore::explored().set(at(900, 900), {true, true, 100, 30});
  saveExploredMapInBackground();
  // The first file may still be there for some turns, so a readable file is not enough; the new
  // square has to be in it.
  EXPECT_TRUE(turnUntil([&] { return file->load(kFile) && file->square(at(900, 900)); }));
  EXPECT_TRUE(file->square(at(95, 100)));
}

TEST_F(MinimapTest, TwoClientsKeepEachOthersMarks) {
  play(at(100, 100));
  const auto mark = [](int x) { return toValue(MinimapMark::Data{at(x, 90), 1, ""}); };
  for (int x : {1, 2}) map().addMark(at(x, 90), 1, "");
  map().save();
  settings().save();

  Config other(settings().path());
  // This client stored 1 and 2; the other one has deleted 1 and added 3. Taking that in before 4
  // is written gives 2, 3 and 4.
  other.merge("Minimap", {{"flags", List{mark(2), mark(3)}}, {"zoom", 4}});
  other.save();
  map().addMark(at(4, 90), 1, "");
  EXPECT_TRUE(turnUntil([&] {
    other.reload();
    return std::ranges::is_permutation(other.node("Minimap").get("flags").list(), List{mark(2), mark(3), mark(4)});
  }));
  // The zoom was not touched here, so save() leaves the other's value.
  EXPECT_EQ(other.node("Minimap").get("zoom"), Value(4));
}

TEST_F(MinimapTest, ABrokenFileIsNeverWrittenOver) {
  expectLog("cannot be read");
  // Written before play(), because the file is read when the game starts.
  Files::the().write(kFile, "qnmm\x01 and then something else");
  play(at(100, 100));
  session().forceLogout();
  saveExploredMap();
  int kept = 0;
  const auto names = Files::the().list("/").value();
  // The unreadable file is expected once under another name with its bytes unchanged, and a file
  // in its old place again.
  for (const std::string& name : names)
    if (name.starts_with("minimap.qnmm.") && name.ends_with(".broken")) {
      ++kept;
      EXPECT_EQ(Files::the().read("/" + name), "qnmm\x01 and then something else");
      Files::the().removeFile("/" + name);
    }
  EXPECT_EQ(kept, 1);
  EXPECT_TRUE(Files::the().exists(kFile));
}

TEST_F(MinimapTest, TheMarkWindowEndsWithTheGame) {
  play(at(100, 100));
  map().openMarkWindow(at(99, 99));
  ASSERT_TRUE(root().childById("minimapMarkWindow"));
  session().forceLogout();
  EXPECT_FALSE(root().childById("minimapMarkWindow"));
}

TEST_F(MinimapTest, WidgetsOfOthersShowFromTheirZoomOn) {
  play(at(100, 100));
  const Ref<Widget> name = make<Widget>();
  // One step beyond the present zoom, so that the single zoomIn() below makes it appear.
  map().addAlternative(*name, at(101, 100), map().zoom() + 1);
  map().setAlternativesVisible(true);
  EXPECT_FALSE(name->isVisible());
  map().zoomIn();
  EXPECT_TRUE(name->isVisible());
  EXPECT_EQ(map().positionAt(name->rect().center()), at(101, 100));
  map().setAlternativesVisible(false);
  // A hidden one leaves the widget tree but still belongs to the map, and is destroyed when the
  // module is unloaded.
  EXPECT_FALSE(name->parent());
  ModuleLoader::the().unload("game_minimap");
  EXPECT_TRUE(name->isDestroyed());
}

TEST_F(MinimapTest, TheCrossFollowsHimAlsoWhileTheMapIsDragged) {
  play(at(100, 100));
  InputRouter& router = InputRouter::the();
  const Point middle = map().rect().center();
  router.pressMouse(middle, MouseButton::Left);
  router.moveMouse(middle + Point{20, 0});
  ASSERT_TRUE(map().isDragging());
  const MapPoint camera = map().cameraPosition();
  server(event::CreatureMove{kPlayer, at(101, 100)});
  // followCharacter leaves the camera alone during a drag but still moves the cross.
  EXPECT_EQ(map().cameraPosition(), camera);
  EXPECT_EQ(map().positionAt(map().cross()->rect().center()), at(101, 100));
  router.releaseMouse(middle + Point{20, 0}, MouseButton::Left);
}

TEST_F(MinimapTest, AClickThatLeadsHimIsHisHand) {
  play(at(100, 100));
  const GameInterface& screen = *loaded<GameInterface>();
  ASSERT_NE(screen.lastManualWalk, clockMillis());
  const Point aim = map().rect().center() + Point{20, 0};
  InputRouter::the().pressMouse(aim, MouseButton::Left);
  InputRouter::the().releaseMouse(aim, MouseButton::Left);
  EXPECT_EQ(screen.lastManualWalk, clockMillis());
}

TEST_F(MinimapTest, TheFullMapFindsItsPlaceAgainAndTheSmallOneTheCharacter) {
  play(at(100, 100));
  loaded<MinimapWindow>()->toggleFullMap();
  EXPECT_EQ(map().rect(), loaded<GameInterface>()->rootPanel().rect());
  map().setCameraPosition({500, 500, 7});
  loaded<MinimapWindow>()->toggleFullMap();
  EXPECT_EQ(map().cameraPosition(), (MapPoint{100, 100, 7}));
  loaded<MinimapWindow>()->toggleFullMap();
  // He stands where the map was closed, so it opens at the place he chose.
  EXPECT_EQ(map().cameraPosition(), (MapPoint{500, 500, 7}));
  map().setCameraPosition({600, 600, 7});
  loaded<MinimapWindow>()->toggleFullMap();
  // Another floor is never nearby, so the choice of (600, 600) is passed over and the map opens at
  // the character.
  server(event::CreatureMove{kPlayer, at(100, 100, 8)});  // down the stairs
  loaded<MinimapWindow>()->toggleFullMap();
  EXPECT_EQ(map().cameraPosition(), (MapPoint{100, 100, 8}));
  // He has only looked at it: the next time he sees where he is.
  loaded<MinimapWindow>()->toggleFullMap();
  server(event::CreatureMove{kPlayer, at(101, 100)});
  loaded<MinimapWindow>()->toggleFullMap();
  // Closing the map unmoved at (100, 100, 8) has cleared the chosen place.
  EXPECT_EQ(map().cameraPosition(), (MapPoint{101, 100, 7}));
}

}  // namespace
}  // namespace qn::game_minimap
