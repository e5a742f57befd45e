/*
 * Tests mini windows and their columns through the input router, the event loop and the settings.
 * The fixture builds a screen with two columns and answers two hooks in place of the game: who the
 * character is, and which column a new window gets. A test makes windows with make(), or with
 * start() where saved places are to be read, then drags, clicks or resizes them. Where ordering
 * waits for the event loop, turn() has to run before the check.
 */
#include "engine/toolkit/library/mini_window.h"

#include "engine/base/held_clock.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/resize_border.h"
#include "engine/toolkit/library/saved_windows.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;

/// Two columns of 200 by 400, at the left and at the right, and a character called Rook.
class MiniWindowTest : public ToolkitTest {
 protected:
  MiniWindowTest() {
    settings().clear();
    SavedWindows::the().character = [this] { return character; };
    MiniWindowContainer::columnFor = [this](const MiniWindow&) { return right; };
    LayoutLoader::the().importStyle(R"(
Column < UIMiniWindowContainer
  size: 200 400
  layout:
    type: verticalBox
TestWindow < UIMiniWindow
  size: 200 100
  save: true
  minimized-height: 20
  UIWidget
    id: miniwindowTopBar
    size: 200 20
  UIWidget
    id: contentsPanel
    margin-top: 20
    padding: 3
  UIButton
    id: minimizeButton
  UIResizeBorder
    id: bottomResizeBorder
    height: 4
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.bottom: parent.bottom
    minimum: 50
    maximum: 300
)");
    screen = load(R"(
UIWidget
  id: screen
  size: 800 600
  Column
    id: left
  Column
    id: right
    x: 600
)");
    left = &screen->find<MiniWindowContainer>("left");
    right = &screen->find<MiniWindowContainer>("right");
    left->setOn(true);
    right->setOn(true);
  }
  ~MiniWindowTest() override {
    // Both hooks hold the address of this fixture, so they are emptied before it is gone.
    SavedWindows::the().character = {};
    MiniWindowContainer::columnFor = {};
    settings().clear();
  }

  Ref<MiniWindow> make(const std::string& id, Widget* parent = nullptr) {
    auto window = Widget::create<MiniWindow>("TestWindow");
    window->setId(id);
    // Only setup() runs here, not setupOnStart(), so nothing saved is read. The parent is set
    // without saving, so the record later holds only what the test itself has caused.
    window->setup();
    if (parent) window->setParent(parent, true);
    return window;
  }
  /// As a module does at the start of a game.
  Ref<MiniWindow> start(const std::string& id) {
    auto window = make(id);
    window->setupOnStart();
    return window;
  }
  void turn() {
    EventLoop::the().turn();
    EventLoop::the().turn();
  }
  /// So long after a change that the player has seen it.
  static void look() { HeldClock::skip(1'000'000); }
  // The pointer ends one pixel to the right of the target, and so does the window; a test that
  // checks an exact x has to count it.
  void drag(Point from, Point to) {
    look();
    InputRouter::the().pressMouse(from, MouseButton::Left);
    InputRouter::the().moveMouse(from + Point{5, 0});
    InputRouter::the().moveMouse(to);
    InputRouter::the().moveMouse(to + Point{1, 0});
    InputRouter::the().releaseMouse(to + Point{1, 0}, MouseButton::Left);
  }
  // Hidden windows are children too, so a closed window still appears in the order of its column.
  static std::vector<std::string> idsIn(const Widget* column) {
    std::vector<std::string> ids;
    for (const Ref<Widget>& child : column->children()) ids.push_back(child->id());
    return ids;
  }

  const HeldClock clock;
  std::string character = "Rook";
  Ref<Widget> screen;
  MiniWindowContainer *left, *right;
};

// The windows come back as c, b, a, yet the column ends as a, b: the saved indexes decide, not the
// arrival. At the end restoreState() unfolds the folded window before it sets a height, so Rook
// gets his 140 back.
TEST_F(MiniWindowTest, ACharacterFindsItsWindowsAsTheyWere) {
  auto a = start("a"), b = start("b"), c = start("c");
  turn();
  EXPECT_THAT(idsIn(right), ElementsAre("a", "b", "c"));
  a->setHeight(140);
  a->minimize();
  b->close();
  drag({610, 30}, {100, 300});  // c, below the folded a
  EXPECT_THAT(idsIn(left), ElementsAre("c"));
  for (const auto& window : {a, b, c}) window->destroy();

  // They come in another order.
  c = start("c"), b = start("b"), a = start("a");
  turn();
  EXPECT_THAT(idsIn(right), ElementsAre("a", "b"));
  EXPECT_THAT(idsIn(left), ElementsAre("c"));
  EXPECT_EQ(a->height(), 20);
  EXPECT_FALSE(b->isShown());
  a->maximize();
  EXPECT_EQ(a->height(), 140);
  EXPECT_TRUE(a->isResizeable());

  character = "Pawn";
  a->minimize(true);
  a->setupOnStart();
  b->setupOnStart();
  EXPECT_TRUE(a->saved("height").isNone());
  character = "Rook";
  a->setupOnStart();
  EXPECT_FALSE(a->isMinimized());
  EXPECT_EQ(a->height(), 140);
}

// The window far asks for place 7, one and two both for place 2: the order goes by index, and
// equal ones stay as they came. The parent of lost is not found, so it opens in the column of the
// hook without saving. For off, the x of 5000 is cut to 800 - 200 = 600.
TEST_F(MiniWindowTest, APlaceThatIsTakenOrNeverReachedStillShowsTheWindow) {
  settings().set("CharMiniWindows",
                 Record{{"Rook", Record{{"far", Record{{"parentId", "left"}, {"index", 7}}},
                                        {"one", Record{{"parentId", "left"}, {"index", 2}}},
                                        {"two", Record{{"parentId", "left"}, {"index", 2}}},
                                        {"odd", Record{{"parentId", "left"}, {"index", "x"}, {"height", -5}}},
                                        {"lost", Record{{"parentId", "gone"}, {"index", 1}}},
                                        {"off", Record{{"parentId", "screen"}, {"position", "5000 20"}}}}}});
  auto far = start("far"), one = start("one"), two = start("two"), lost = start("lost"), off = start("off");
  turn();
  EXPECT_THAT(idsIn(left), ElementsAre("one", "two", "far"));
  EXPECT_THAT(idsIn(right), ElementsAre("lost"));
  EXPECT_EQ(lost->saved("parentId"), Value("gone"));  // it may be back the next time
  EXPECT_EQ(off->parent(), screen);
  EXPECT_EQ(off->position(), Point(600, 20));
  auto odd = start("odd");
  EXPECT_TRUE(odd->parent());
}

TEST_F(MiniWindowTest, AClosedColumnHidesItsWindowsAlsoInTheNextGame) {
  auto window = make("a");
  window->setParent(left);
  left->hide();
  EXPECT_FALSE(window->isShown());
  window->destroy();
  window = start("a");
  turn();
  // restorePlace() asks whether a place is visible only where it is no column, so the window
  // returns to its hidden column instead of opening in the other one.
  EXPECT_EQ(window->parent(), left);
  EXPECT_FALSE(window->isShown());
  left->show();
  EXPECT_TRUE(window->isShown());
}

TEST_F(MiniWindowTest, WhatFloatsIsPushedInsideAndGoesBackToItsPlace) {
  auto window = make("a", screen.get());
  window->setPosition({550, 450});
  // At 700 by 500 the farthest place is 700 - 200 = 500 and 500 - 100 = 400; a screen smaller than
  // the window gives 0, 0. At 760 the limit is 560, so 550 fits again: stayInside() goes by the
  // place that was set, not by the one it was last pushed to.
  const std::pair<Size, Point> sizes[] = {
      {{700, 500}, {500, 400}}, {{150, 80}, {0, 0}}, {{760, 600}, {550, 450}}, {{800, 600}, {550, 450}}};
  for (const auto& [size, place] : sizes) {
    screen->setSize(size);
    window->stayInside();
    EXPECT_EQ(window->position(), place);
  }
}

// Folded, it is 20 high and ends at 600. Unfolded it needs 100, so its top moves up to 500, and
// folding it again leaves it there.
TEST_F(MiniWindowTest, AFoldedWindowAtTheLowerEdgeOpensInSight) {
  auto window = make("a", screen.get());
  window->minimize();
  window->setPosition({300, 580});
  window->maximize();
  EXPECT_EQ(window->rect(), (Rect{300, 500, 200, 100}));
  window->minimize();  // the button stays under the mouse
  EXPECT_EQ(window->position(), Point(300, 500));
}

TEST_F(MiniWindowTest, AFullColumnLowersAndHidesWindowsForAsLongAsItHasTo) {
  auto a = make("a", right), b = make("b", right), c = make("c", right);
  b->setHeight(300);
  // Of the 400, a has 100 and c its least height of 50, which leaves 250 for b. The wish for 300
  // is saved, but what the column takes from c is not, so c has its 100 again once b is lower.
  EXPECT_EQ(b->height(), 250);
  EXPECT_EQ(b->saved("height"), Value(300));
  EXPECT_EQ(c->height(), 50);
  EXPECT_TRUE(c->saved("height").isNone());
  b->setHeight(100);
  EXPECT_EQ(c->height(), 100);

  bool isClosed = false;
  connect(nullptr, c->closed, [&] { isClosed = true; });
  auto d = make("d", right);
  for (const auto& window : {a, b, c, d}) window->disableResize();
  d->setHeight(150);
  d->open();
  // The four need 100 + 100 + 100 + 150 = 450 and cannot be lowered, so c is hidden. It is still
  // wanted and not saved as closed, and so returns when d goes.
  EXPECT_FALSE(c->isShown());
  EXPECT_TRUE(c->isWanted());
  EXPECT_TRUE(c->saved("closed").isNone());
  // Without c, 400 - 350 = 50 are free. Title and padding take 20 + 3 + 3 = 26, so a content of 20
  // needs 46 and fits, 25 needs 51 and does not, and a largest content of 10 gives 36.
  EXPECT_EQ(right->heightFor(*c, 20, 0), 50);
  EXPECT_EQ(right->heightFor(*c, 25, 0), -1);
  EXPECT_EQ(right->heightFor(*c, 5, 10), 36);
  d->close();
  EXPECT_TRUE(c->isShown());
  EXPECT_FALSE(isClosed);

  d->open();
  c->close();  // it was hidden already, and now stays so
  d->close();
  EXPECT_FALSE(c->isShown());
}

// Beside 380 only 20 are free, less than the least height of 50, so the window waits; beside 330
// it takes the 70 that are left. Once it is opened outright, the other window has to give way.
TEST_F(MiniWindowTest, WhatAMessageOpensWaitsForRoom) {
  auto high = make("a", right), quests = make("b");
  high->disableResize();
  high->setHeight(380);
  quests->hide();
  quests->openWhenThereIsRoom();
  EXPECT_FALSE(quests->isShown());
  high->setHeight(330);
  EXPECT_EQ(quests->height(), 70);
  high->setHeight(380);
  EXPECT_FALSE(quests->isShown());
  quests->open();
  EXPECT_FALSE(high->isShown());
}

TEST_F(MiniWindowTest, WhatAMessageHasOpenedWaitsForRoomAlsoInTheNextGame) {
  auto high = make("a", right), quests = make("b");
  high->disableResize();
  high->setHeight(380);
  quests->hide();
  quests->openWhenThereIsRoom();
  quests->destroy();
  // That it waits for room is part of the record, and restoreState() reads it back from spareRoom.
  quests = start("b");
  turn();
  EXPECT_FALSE(quests->isShown());
  high->close();
  EXPECT_TRUE(quests->isShown());
}

// restoreState() folds before it closes. The other way round, the return after closing would skip
// the folding.
TEST_F(MiniWindowTest, AFoldedWindowNeedsRoomForItsTitleAlsoAfterTheNextLogin) {
  auto a = make("a");
  a->setParent(right);
  a->minimize();
  a->close();
  a->destroy();
  a = start("a");
  turn();
  EXPECT_EQ(a->lowestHeight(), 20);
}

TEST_F(MiniWindowTest, ADraggedWindowGoesWhereTheGapIsOpen) {
  auto a = make("a", right), b = make("b", right), c = make("c", left);
  InputRouter::the().pressMouse({10, 10}, MouseButton::Left);
  InputRouter::the().moveMouse({20, 10});
  EXPECT_EQ(c->parent(), screen);
  InputRouter::the().moveMouse({650, 110});  // the upper half of b
  // With b from 100 to 200, the pointer at 110 is above its middle of 150, so the gap opens above,
  // as high as c. That shifts b to 200 to 300 with its middle at 250, so 290 opens the gap below
  // instead.
  EXPECT_EQ(b->margin().top, 100);
  InputRouter::the().moveMouse({650, 290});  // the lower half of where it stands now
  EXPECT_EQ(b->margin().top, 0);
  EXPECT_EQ(b->margin().bottom, 100);
  InputRouter::the().moveMouse({650, 30});
  InputRouter::the().releaseMouse({650, 30}, MouseButton::Left);
  EXPECT_THAT(idsIn(right), ElementsAre("c", "a", "b"));
  EXPECT_EQ(a->margin().top, 0);
  EXPECT_EQ(b->saved("index"), Value(3));

  drag({610, 10}, {400, 300});
  EXPECT_EQ(c->parent(), screen);
  EXPECT_EQ(Point::parse(c->saved("position").text()), c->position());

  InputRouter::the().pressMouse({410, 310}, MouseButton::Left);
  InputRouter::the().moveMouse({650, 30});
  EXPECT_EQ(a->margin().top, 100);
  c->destroy();  // a container that is out of reach now
  EXPECT_EQ(a->margin().top, 0);
  InputRouter::the().releaseMouse({650, 30}, MouseButton::Left);
}

// onDragLeave() sends both back: own is bound to the main column and lands on the other, while
// other is not bound and lands on the main one.
TEST_F(MiniWindowTest, TheMainColumnTakesItsOwnWindowsOnly) {
  right->setMain(true);
  auto own = make("own", right), other = make("other", left);
  own->setMovesOnlyToMain(true);
  drag({610, 10}, {100, 300});
  drag({10, 10}, {700, 300});
  EXPECT_THAT(idsIn(right), ElementsAre("own"));
  EXPECT_THAT(idsIn(left), ElementsAre("other"));
  own->lock();
  drag({610, 10}, {400, 300});
  EXPECT_THAT(idsIn(right), ElementsAre("own"));
}

TEST_F(MiniWindowTest, AColumnTakesNoMessageBox) {
  auto window = make("a", right);
  auto box = load("UIMessageBox\n  size: 200 100\n  x: 300", screen.get());
  InputRouter::the().pressMouse({310, 10}, MouseButton::Left);
  InputRouter::the().moveMouse({650, 30});
  InputRouter::the().moveMouse({651, 30});
  EXPECT_EQ(window->margin().top, 0);
  InputRouter::the().releaseMouse({651, 30}, MouseButton::Left);
  EXPECT_EQ(box->parent(), screen);
  // The box did follow the pointer; without this, the unchanged margin above would prove nothing.
  EXPECT_GT(box->position().x, 500);
}

TEST_F(MiniWindowTest, ItsBorderChangesItsHeightWithinBounds) {
  auto window = make("a", right);
  auto& border = window->find<ResizeBorder>("bottomResizeBorder");
  auto pull = [&](int to) {
    const Point at = border.rect().center();
    drag(at, {at.x, to});
  };
  // The border is 4 high, so its middle lies 2 above the lower edge: pulled to 202, the window
  // ends at 204. The next pulls stop at the bounds of 300 and 50.
  pull(202);
  EXPECT_EQ(window->height(), 204);
  pull(390);
  EXPECT_EQ(window->height(), 300);
  pull(1);
  EXPECT_EQ(window->height(), 50);
  EXPECT_EQ(window->saved("height"), Value(50));
  InputRouter::the().moveMouse({300, 300});
  window->setContentHeight(320);
  // A content of 320 with 20 for the title and 6 for the padding makes 346; the bound of 300 for
  // pulling does not hold it back.
  EXPECT_EQ(window->height(), 346);
  window->setHeight(60);
  border.setMaximum(60);
  border.setMinimum(60);
  EXPECT_FALSE(border.isShown());
  border.setMaximum(70);
  EXPECT_TRUE(border.isShown());
  window->modifyMaximumHeight(-20);
  EXPECT_EQ(window->height(), 50);
}

TEST_F(MiniWindowTest, UnderThePointerOnlyThePlayersOwnClicksMoveWindows) {
  std::vector<Ref<MiniWindow>> windows;
  for (const char* id : {"a", "b", "c", "d"}) windows.push_back(make(id, right));
  const auto tops = [&] {
    std::vector<int> tops;
    for (const auto& window : windows)
      if (!window->isDestroyed() && window->isShown()) tops.push_back(window->position().y);
    return tops;
  };
  InputRouter& router = InputRouter::the();
  router.moveMouse({650, 110});
  windows[0]->destroy();  // the server has closed it
  windows[1]->setHeight(50);
  auto late = make("late");
  late->hide();
  late->openWhenThereIsRoom();
  turn();
  // The room of a and the 50 that b gave up stay empty under the pointer. When it leaves, b goes
  // to 0, c to 50 and d to 150, and late gets the room behind them.
  EXPECT_THAT(tops(), ElementsAre(100, 200, 300));
  EXPECT_FALSE(late->isShown());
  router.moveMouse({300, 110});
  EXPECT_THAT(tops(), ElementsAre(0, 50, 150));
  EXPECT_TRUE(late->isShown());

  router.moveMouse({650, 10});
  // This closing comes out of the player's own press, so the column closes up although the pointer
  // is still over it.
  connect(nullptr, windows[1]->mousePressed, [&] { windows[1]->close(); });
  clickAnew({650, 10});
  EXPECT_THAT(tops(), ElementsAre(0, 100));
}

// Each closing brings the next window's button to the same point. Only a tenth of the time in
// look() passes between two clicks, and still each one has to count.
TEST_F(MiniWindowTest, QuickClicksCloseOneAfterTheOther) {
  std::vector<Ref<MiniWindow>> windows;
  for (const char* id : {"a", "b", "c", "d"}) {
    windows.push_back(make(id, right));
    auto button = Widget::create("UIButton", windows.back().get());
    button->setId("closeButton");
    button->setRect({780, windows.back()->position().y, 12, 12});
    // make() ran setup() before the button was there, so it runs once more to find it.
    windows.back()->setup();
  }
  for (const auto& window : windows) {
    InputRouter::the().pressMouse({785, 5}, MouseButton::Left);
    InputRouter::the().releaseMouse({785, 5}, MouseButton::Left);
    EXPECT_FALSE(window->isShown());
    turn();
    HeldClock::skip(100'000);
  }
}

// The title ends 3 pixels before the first button that is shown: at 97 for the one at 100, and at
// 137 once only the one at 140 is left. Only the painted text is cut; text() stays whole.
TEST_F(MiniWindowTest, ATitleEndsBeforeTheButtonsThatAreShown) {
  auto window = load(R"(
UIMiniWindow
  size: 160 100
  UITitleLabel
    id: miniwindowTitle
    height: 16
    anchors.left: parent.left
    anchors.right: parent.right
    text: Unjustified Points of the Week
  UIButton
    id: closeButton
    size: 12 12
    x: 140
  UIButton
    id: newWindowButton
    size: 12 12
    x: 100
)",
                     left);
  Interface::the().paint();
  const Widget& title = window->find("miniwindowTitle");
  EXPECT_EQ(title.rect().right(), 97);
  EXPECT_LE(title.textSize().width, 97);
  EXPECT_TRUE(title.textLayout().text().ends_with("..."));
  EXPECT_EQ(title.text(), "Unjustified Points of the Week");
  window->find("newWindowButton").hide();
  Interface::the().paint();
  EXPECT_EQ(title.rect().right(), 137);
}

}  // namespace
}  // namespace qn
