/*
 * Drives the loaded game screen as a player, a server or a changed window would, and checks where
 * map, columns, windows and chat then stand. The fixture loads the module first. A test therefore
 * puts settings, window size and character in place before enter() or play() starts the game,
 * since columns and limits are taken up at that moment. After that it acts through options,
 * clicks, view modes and resizes, and reads rectangles, parents and visibility back from the
 * panels found by id. Where the screen answers later than the call, pass() or a turn of the event
 * loop comes before the check.
 */
#include "modules/game_interface/game_interface.h"

#include "engine/modules/application.h"
#include "engine/system/settings.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/saved_windows.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/side_columns.h"
#include "modules/module_test.h"

namespace qn::game_interface {
namespace {

class GameInterfaceTest : public ModuleTest {
 protected:
  GameInterfaceTest() { load({"game_interface"}); }
  static GameInterface& screen() { return *loaded<GameInterface>(); }
  static Widget& part(const char* id) { return screen().rootPanel().find(id); }
  // The layout is brought up to date at once, so that rectangles read right after a resize are
  // already those of the new size.
  static void resize(Size size) {
    root().setSize(size);
    root().updateLayout();
  }
  // Looks among the root's direct children only and gives the first message box, or null when none
  // is open.
  static Widget* box() {
    for (const Ref<Widget>& child : root().children())
      if (dynamic_cast<MessageBox*>(child.get())) return child.get();
    return nullptr;
  }
  // The window has no parent yet: a test either opens it, and the screen picks the column, or puts
  // it into a panel itself. The caller must keep the Ref if it wants to look at the window later.
  static Ref<MiniWindow> window(int height) {
    const auto window = Widget::create<MiniWindow>("MiniWindow");
    window->WindowWidget::setHeight(height);
    return window;
  }
};

TEST_F(GameInterfaceTest, ShowsWhileAGameRuns) {
  EXPECT_FALSE(screen().rootPanel().isVisible());
  bool wasReady = false;
  // Connected after the module has been loaded and before the game starts: a listener that comes
  // later must already find the screen visible inside gameStarted, not just after it.
  connect(owner.get(), session().gameStarted, [&] { wasReady = screen().rootPanel().isVisible(); });
  enter();
  EXPECT_TRUE(wasReady);
  EXPECT_EQ(screen().mapPanel().followed(), &player());
  session().forceLogout();
  EXPECT_FALSE(screen().rootPanel().isVisible());
}

TEST_F(GameInterfaceTest, AWindowOpensWhereThereIsRoom) {
  SavedWindows::the().character = [] { return "Ann"; };
  resize({1500, 644});
  enter();
  Widget &right = part("gameRightPanel"), &extra = part("gameRightExtraPanel"), &left = part("gameLeftPanel");
  // Two thirds, so that one window fits whole and a second only if it shrinks. In a column 600
  // high the first takes 400 and leaves 200 for the next; a third has to go elsewhere.
  const int height = right.height() * 2 / 3;
  std::vector<Ref<MiniWindow>> windows;
  const auto open = [&](int height) {
    windows.push_back(window(height));
    windows.back()->open();
    return windows.back()->parent();
  };
  EXPECT_EQ(open(height), &right);
  EXPECT_EQ(open(height), &right) << "it may be lower";
  EXPECT_EQ(open(height), &left) << "the next column opens";
  part("gameSelectLeftColumn").click();
  EXPECT_EQ(open(100), &left) << "the selected one";
  EXPECT_EQ(open(height), &left);
  EXPECT_EQ(open(height), &extra);
  // The window that came later gave way; the first one has kept its full height.
  EXPECT_EQ(windows[0]->height(), height);

  // A column that is closed hands its windows to the others for good, and does not open again by itself.
  setOption(&Options::showRightExtraPanel, false);
  // The last window stood in the extra column, so closing that column must have given it another
  // parent. Showing the column again further down finds it empty: nothing moves back.
  EXPECT_NE(windows.back()->parent(), &extra);
  EXPECT_NE(open(height), &extra);
  setOption(&Options::showRightExtraPanel, true);
  EXPECT_TRUE(extra.children().empty());
}

TEST_F(GameInterfaceTest, AWindowThatFindsNoRoomWaitsForTheFirstColumnThatHasSome) {
  enter();
  setOption(&Options::showLeftPanel, true);
  Widget &right = part("gameRightPanel"), &extra = part("gameRightExtraPanel"), &left = part("gameLeftPanel");
  // Each is as high as a whole column and, once it can't be resized, a column holds just one of
  // them. That makes it certain which window is left without a place.
  const Ref<MiniWindow> high = window(right.height()), waiting = window(right.height());
  for (const Ref<MiniWindow>& each : {high, waiting}) each->disableResize();
  high->setParent(&right);
  waiting->setParent(&left);
  // The left column goes while the right one is full with the other window, so this one has no
  // place and is hidden rather than squeezed in.
  setOption(&Options::showLeftPanel, false);
  EXPECT_TRUE(high->isVisible());
  EXPECT_FALSE(waiting->isVisible());
  setOption(&Options::showRightExtraPanel, true);
  EXPECT_EQ(waiting->parent(), &extra);
  EXPECT_TRUE(waiting->isVisible());
  setOption(&Options::showRightExtraPanel, false);
  EXPECT_FALSE(waiting->isVisible());
  // Closing a window frees room in a column that was open all along, and the waiting window must
  // notice that too, not only the opening of a column.
  high->close();
  pass(1);
  EXPECT_EQ(waiting->parent(), &right);
  EXPECT_TRUE(waiting->isVisible());

  // One that its own column is too full for comes to the next that opens.
  high->open();
  EXPECT_FALSE(waiting->isVisible());
  setOption(&Options::showLeftPanel, true);
  EXPECT_EQ(waiting->parent(), &left);
}

TEST_F(GameInterfaceTest, ColumnsLeaveTheMapHalfOfTheScreen) {
  enter();
  // Twelve windows of 300 are far more than the columns can hold, so only the limit on width can
  // stop a further column. With columns 176 wide, a third would leave 1020 - 528 = 492 of the
  // screen, less than half. The limit concerns columns that open by themselves; the arrows can
  // show more.
  for (int i = 0; i < 12; ++i) window(300)->open();
  EXPECT_TRUE(part("gameLeftPanel").isVisible());
  EXPECT_FALSE(part("gameRightExtraPanel").isVisible());
}

TEST_F(GameInterfaceTest, EachCharacterHasHisOwnColumns) {
  std::string character = "Ann";
  const auto isLeftOpen = [&](const char* next) {
    // The name must change before play(), because the columns are restored for whoever
    // SavedWindows names when the game starts.
    character = next;
    play();
    return part("gameLeftPanel").isVisible();
  };
  SavedWindows::the().character = [&] { return character; };
  EXPECT_FALSE(isLeftOpen("Ann"));
  setOption(&Options::showLeftPanel, true);
  EXPECT_FALSE(isLeftOpen("Bob"));
  EXPECT_TRUE(isLeftOpen("Ann"));

  // Of a client that has not kept them, he finds them as they are.
  settings().merge("CharMiniWindows", {{"Cat", Record{{"skills", Record{{"closed", true}}}}}});
  // Cat's record speaks of a closed window but not of columns, so the left column stays open as
  // Ann had it. Bob had no record at all and started with it closed.
  EXPECT_TRUE(isLeftOpen("Cat"));
}

TEST_F(GameInterfaceTest, AChosenColumnThatIsRemovedIsNoLongerChosen) {
  enter();
  setOption(&Options::showLeftPanel, true);
  part("gameSelectLeftColumn").click();
  EXPECT_EQ(&screen().columns().selected(), &part("gameLeftPanel"));
  setOption(&Options::showLeftPanel, false);
  EXPECT_EQ(&screen().columns().selected(), &part("gameRightPanel"));
  // Showing the column again does not bring the choice back; the right column, which took over,
  // stays selected.
  setOption(&Options::showLeftPanel, true);
  EXPECT_EQ(&screen().columns().selected(), &part("gameRightPanel"));
}

TEST_F(GameInterfaceTest, ArrowsAddAndRemoveColumns) {
  enter();
  // One digit for each optional column, in the order left, left extra, right extra: "101" means
  // that only the left extra column is closed.
  const auto shown = [] {
    std::string columns;
    for (const char* id : {"gameLeftPanel", "gameLeftExtraPanel", "gameRightExtraPanel"})
      columns += part(id).isVisible() ? '1' : '0';
    return columns;
  };
  // The steps build on each other and can't be reordered. The left arrow opens the left column,
  // then its extra one, and removes them in the reverse order: from "111" it leads to "101", not
  // to "011".
  const std::pair<const char*, const char*> clicks[] = {
      {"leftIncreaseSidePanels", "100"}, {"leftIncreaseSidePanels", "110"},  {"rightIncreaseSidePanels", "111"},
      {"leftDecreaseSidePanels", "101"}, {"rightDecreaseSidePanels", "100"}, {"leftDecreaseSidePanels", "000"},
  };
  for (const auto& [arrow, columns] : clicks) {
    ASSERT_TRUE(part(arrow).isEnabled()) << arrow;
    part(arrow).click();
    EXPECT_EQ(shown(), columns) << arrow;
  }
  EXPECT_FALSE(part("leftDecreaseSidePanels").isEnabled());
}

TEST_F(GameInterfaceTest, AFullMapLiesBelowEverything) {
  enter();
  setOption(&Options::showRightExtraPanel, true);
  const Rect before = screen().mapPanel().rect();
  std::string told;
  connect(owner.get(), screen().fullViewChanged, [&](bool isFull) { told += isFull ? "full " : "not "; });
  screen().setViewMode(ViewMode::Full);
  EXPECT_EQ(screen().mapPanel().rect(), screen().rootPanel().rect());
  EXPECT_EQ(screen().bottomPanel().rect().right(), part("gameRightPanel").rect().x);
  EXPECT_FALSE(part("gameRightExtraPanel").isVisible());
  EXPECT_TRUE(part("gameLeftPanel").isVisible());
  // Full is the last mode, so the next one is Framed again, and the map must have its old
  // rectangle back.
  screen().nextViewMode();
  EventLoop::the().turn();
  // Both changes were made before the loop turned, and both are told, in order; a quick change
  // back does not cancel the first.
  EXPECT_EQ(told, "full not ");
  EXPECT_EQ(screen().mapPanel().rect(), before);
  EXPECT_TRUE(part("gameRightExtraPanel").isVisible());
  EXPECT_FALSE(part("gameLeftPanel").isVisible());
}

TEST_F(GameInterfaceTest, KeepsTheLineBetweenMapAndChat) {
  settings().set("game_interface", Record{{"splitterMarginBottom", 220}});
  ModuleLoader::the().reloadAll();  // as a change of language does
  enter();
  Widget& line = part("bottomSplitter");
  EXPECT_EQ(line.margin().bottom, 220);
  resize({1020, 300});  // too low for it
  EXPECT_LT(line.margin().bottom, 220);
  Application::the().exited();
  // The low window pushed the line down, but what is saved is the height the player wanted, not
  // the one that fitted.
  EXPECT_EQ(settings().node("game_interface").get("splitterMarginBottom"), Value(220));
  resize({1020, 644});
  EXPECT_EQ(line.margin().bottom, 220);
  settings().set("game_interface", Record{{"splitterMarginBottom", 300}});  // dragged in another client
  Application::the().exited();
  // This client still has 220, yet leaving must not overwrite the newer 300, as its own player has
  // not moved the line.
  EXPECT_EQ(settings().node("game_interface").get("splitterMarginBottom"), Value(300));

  screen().mapPanel().zoomOut();
  setOption(&Options::dontStretchShrink, true);
  EXPECT_EQ(screen().mapPanel().zoom(), 11);
  EXPECT_EQ(screen().mapPanel().height(), 362);
  resize({1020, 800});
  // The window has grown by 156, and none of it goes to the map: with this option its height
  // follows from the zoom, and the part below takes the rest.
  EXPECT_EQ(screen().mapPanel().height(), 362);
  setOption(&Options::dontStretchShrink, false);
  EXPECT_EQ(line.margin().bottom, 220);
}

TEST_F(GameInterfaceTest, TheFullViewDoesWithoutTheMainColumn) {
  enter();
  const Ref<MiniWindow> first = window(100), second = window(60), third = window(80);
  screen().mainRightPanel().addChild(first);
  screen().mainRightPanel().addChild(second);
  part("gameRightPanel").addChild(third);
  const Rect firstPlace = first->rect(), thirdPlace = third->rect();

  screen().setViewMode(ViewMode::Full);
  EXPECT_EQ(screen().mainRightPanel().height(), 0);
  // The main column has shrunk to nothing and its windows now head the right column, so they look
  // unmoved, and the third still stands below them.
  EXPECT_EQ(first->rect(), firstPlace);
  EXPECT_EQ(third->rect(), thirdPlace);
  // Even a window that was dragged elsewhere during the full view returns to its old place in the
  // main column afterwards.
  part("gameLeftPanel").addChild(first);
  screen().setViewMode(ViewMode::Framed);
  EXPECT_EQ(first->rect(), firstPlace);
  EXPECT_EQ(third->rect(), thirdPlace);
}

TEST_F(GameInterfaceTest, WindowsOfColumnsThatTheFullViewHidesAreHiddenWithThem) {
  enter();
  setOption(&Options::showRightExtraPanel, true);
  const Ref<MiniWindow> first = window(100), second = window(60);
  for (const Ref<MiniWindow>& each : {first, second}) each->setParent(&part("gameRightExtraPanel"));
  screen().setViewMode(ViewMode::Full);
  EXPECT_FALSE(first->isVisible() || second->isVisible());
  // The top bars begin at the window's edge while the left column is empty, and beside it, at 176,
  // as soon as a window stands there.
  const auto barsBegin = [this] {
    pass(1);
    return part("gameTopPanel").rect().x;
  };
  EXPECT_EQ(barsBegin(), 0);
  first->open();
  EXPECT_TRUE(first->isVisible());
  first->setParent(&part("gameLeftPanel"));
  EXPECT_EQ(barsBegin(), 176);
  screen().setViewMode(ViewMode::Framed);
  EXPECT_TRUE(second->isVisible());
  EXPECT_TRUE(first->isVisible()) << "the left column was open over the map only";
}

TEST_F(GameInterfaceTest, TheFullViewsChatFollowsTheWindowsEdge) {
  enter();
  screen().setViewMode(ViewMode::Full);
  Widget& panel = screen().bottomPanel();
  for (const int higher : {0, 150}) {  // then it has more than the room below the character
    Rect chat = panel.rect();
    // Grows the chat upwards: y falls by as much as the height rises, so the lower edge stays
    // where it was.
    chat = {chat.x, chat.y - higher, chat.width, chat.height + higher};
    panel.setRect(chat);
    resize({1320, 844});
    // The window gains 300 by 200. The chat moves down by 200 with the lower edge and widens by
    // 300, while its height stays the player's own.
    EXPECT_EQ(panel.rect(), (Rect{chat.x, chat.y + 200, chat.width + 300, chat.height}));
    resize({1020, 644});
    EXPECT_EQ(panel.rect(), chat);
  }
}

TEST_F(GameInterfaceTest, TheFullViewsChatLeavesTheCharacterInSight) {
  resize({1920, 1080});
  enter();
  screen().setViewMode(ViewMode::Full);
  Widget& chat = screen().bottomPanel();
  // Gives the bar above the chat a height, so that bar and chat together must keep clear of the
  // character, not the chat alone.
  part("gameBottomActionPanel").setHeight(68);
  for (const int y : {800, 100, 380}) {  // below him, above, and where his name stands
    const Rect left{900, y, 700, 150};
    chat.setRect(left);
    resize({1020, 644});
    const Rect bars = part("gameBottomActionPanel").rect(), he = screen().mapPanel().characterRect();
    EXPECT_FALSE(bars.united(chat.rect()).intersects(he)) << y;
    resize({1920, 1080});
    // The small window forced the chat elsewhere, as its right edge at 1600 lies beyond 1020. The
    // player's own rectangle is remembered all the same and comes back exactly.
    EXPECT_EQ(chat.rect(), left);
  }
}

TEST_F(GameInterfaceTest, TheFullViewsChatIsAsHighAsThePlayerWants) {
  resize({1020, 900});
  enter();
  const int wanted = screen().bottomPanel().height();
  setOption(&Options::dontStretchShrink, true);
  const int framed = screen().bottomPanel().height();
  EXPECT_GT(framed, wanted);
  screen().setViewMode(ViewMode::Full);
  // The option had made the framed chat higher to fill what the map left over. In the full view
  // nothing is left over, so the wanted height counts, and the framed one returns with the frame.
  EXPECT_EQ(screen().bottomPanel().height(), wanted);
  screen().setViewMode(ViewMode::Framed);
  EXPECT_EQ(screen().bottomPanel().height(), framed);
}

TEST_F(GameInterfaceTest, AFullMapShowsAllColumnsAlsoUpright) {
  enter();
  screen().setViewMode(ViewMode::Full);
  resize({700, 1400});
  EXPECT_EQ(screen().mapPanel().reach().width, 7);
  resize({1400, 700});
  EXPECT_GE(screen().mapPanel().reach().width, 7);
}

TEST_F(GameInterfaceTest, TheFullViewHidesNoPanelOfTheMainColumn) {
  enter();
  // Together they are 700 high, more than the window's 644, and the higher one can't shrink. In
  // another column one of them would have to wait hidden; panels of the main column must not.
  const Ref<MiniWindow> low = window(100), high = window(600);
  for (const Ref<MiniWindow>& panel : {low, high}) {
    panel->setSaved(false);
    screen().mainRightPanel().addChild(panel);
  }
  high->disableResize();
  screen().setViewMode(ViewMode::Full);
  high->setHeight(610);
  pass(1);
  EXPECT_TRUE(low->isShown() && high->isShown());
}

TEST_F(GameInterfaceTest, AsksBeforeItLeaves) {
  enter();
  // Takes away what entering the game has sent, so that the next sent() shows only what asking to
  // leave adds: nothing, until the player answers.
  sent();
  screen().logOut();
  screen().logOut();
  ASSERT_TRUE(box());
  EXPECT_EQ(sent(), "");
  box()->destroy();
  // True while a game runs, as the request is answered with a question instead. Once the game has
  // ended, the box is gone and the same call gives false.
  EXPECT_TRUE(Application::the().closeRequested());
  ASSERT_TRUE(box());
  session().forceLogout();
  EXPECT_FALSE(box());
  EXPECT_FALSE(Application::the().closeRequested());
}

TEST_F(GameInterfaceTest, ALimitedZoomSparesGameMasters) {
  // Comes before play(), since the limit takes hold from the next game on.
  screen().limitZoom();
  play();
  EXPECT_EQ(screen().mapPanel().maxZoomOut(), 11);
  session().forceLogout();
  openSession();
  enter();
  // The server tells of the game master only after the game has begun, so the limit must be lifted
  // in the running game.
  server(event::PlayerInfo{.gameMaster = true});
  pass(1);
  EXPECT_EQ(screen().mapPanel().maxZoomOut(), 513);
}

TEST_F(GameInterfaceTest, AClickMeansAPlaceOnTheCharactersFloor) {
  // Each floor shifts a place by one in both directions: from floor 6 to 7 it loses one, from 8 to
  // 7 it gains one. From floor 3 to 7, (0, 0) would become (-4, -4) and is held at 0.
  EXPECT_EQ(projectedToFloor(at(100, 100, 6), 7), at(99, 99, 7));
  EXPECT_EQ(projectedToFloor(at(100, 100, 8), 7), at(101, 101, 7));
  EXPECT_EQ(projectedToFloor(at(0, 0, 3), 7), at(0, 0, 7));
}

}  // namespace
}  // namespace qn::game_interface
