#include "engine/toolkit/library/mini_window.h"

#include "engine/base/held_clock.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/floating_place.h"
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
    MiniWindowContainer::columnFor = [this](const MiniWindow&, bool) { return right; };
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
    SavedWindows::the().character = {};
    MiniWindowContainer::columnFor = {};
    settings().clear();
  }

  Ref<MiniWindow> make(const std::string& id, Widget* parent = nullptr) {
    auto window = Widget::create<MiniWindow>("TestWindow");
    window->setId(id);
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
  /// The chat is below the room.
  Ref<Widget> addRoomAndChat() {
    const auto place = [this](Weak<Widget>& kept, const Rect& rect) {
      const Ref<Widget> widget = qn::make<Widget>();
      screen->addChild(widget);
      widget->setRect(rect);
      kept = Weak<Widget>(widget.get());
      return widget;
    };
    place(MiniWindow::chat, {0, 500, 800, 100});
    return place(MiniWindow::room, {0, 0, 800, 500});
  }
  void turn() {
    EventLoop::the().turn();
    EventLoop::the().turn();
  }
  /// So long after a change that the player has seen it.
  static void look() { HeldClock::skip(1'000'000); }
  void drag(Point from, Point to) {
    look();
    InputRouter::the().pressMouse(from, MouseButton::Left);
    InputRouter::the().moveMouse(from + Point{5, 0});
    InputRouter::the().moveMouse(to);
    InputRouter::the().moveMouse(to + Point{1, 0});
    InputRouter::the().releaseMouse(to + Point{1, 0}, MouseButton::Left);
  }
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

TEST_F(MiniWindowTest, AFullColumnIsSharedAsInTheLastGame) {
  const std::vector<std::string> ids{"a", "b", "c", "d"};
  std::vector<Ref<MiniWindow>> windows;
  const auto heights = [&] {
    std::vector<int> heights;
    for (const auto& window : windows) heights.push_back(window->height());
    return heights;
  };
  for (const std::string& id : ids) windows.push_back(start(id));
  turn();
  windows[2]->setHeight(200);
  windows[0]->close(true);
  windows[0]->open();  // for the first time
  windows[1]->close();
  windows[1]->open();  // comes back as high as it was
  EXPECT_THAT(heights(), ElementsAre(50, 100, 200, 50));
  for (auto& window : windows) window->destroy();
  for (std::size_t i = 0; i < ids.size(); ++i) windows[i] = start(ids[i]);
  turn();
  EXPECT_THAT(heights(), ElementsAre(50, 100, 200, 50));
}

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
  const Surroundings before = MiniWindow::surroundings(*screen);
  screen->setSize({1000, 600});
  off->followRoom(MiniWindow::surroundings(*screen), before);
  EXPECT_EQ(off->position(), Point(800, 20));  // nearer to where it was left
  auto odd = start("odd");
  EXPECT_TRUE(odd->parent());
}

TEST_F(MiniWindowTest, WhatFloatsFindsItsPlaceInAnotherRoom) {
  const Surroundings then{{1000, 800}, {100, 0, 800, 600}, {100, 600, 800, 200}},
      small{{600, 500}, {100, 0, 400, 300}, {100, 300, 400, 200}};
  Surroundings narrowChat = small;
  narrowChat.chat.width = 50;
  const struct {
    const char* what;
    Rect left;
    bool isOnChat;
    Surroundings now;
    Size size;
    Point place;
  } cases[] = {
      {"at the edges", {700, 400, 200, 200}, false, small, {200, 200}, {300, 100}},
      {"in the middle", {400, 200, 200, 200}, false, small, {200, 200}, {200, 50}},
      {"right beside the character", {530, 200, 80, 200}, false, small, {80, 200}, {315, 50}},
      {"folded", {400, 200, 200, 200}, false, small, {200, 20}, {200, 50}},
      {"higher than the room", {400, 100, 200, 400}, false, small, {200, 400}, {200, 0}},
      {"higher than the screen", {400, 100, 200, 600}, false, small, {200, 600}, {200, 0}},
      {"on the chat", {400, 690, 200, 100}, true, small, {200, 100}, {200, 390}},
      {"beside the chat", {400, 690, 200, 100}, false, narrowChat, {200, 100}, {200, 390}},
      {"where the chat is now", {400, 690, 200, 100}, false, small, {200, 100}, {200, 200}},
      {"over a column", {750, 100, 200, 100}, false, then, {200, 100}, {750, 100}},
      {"folded above the chat", {400, 570, 200, 20}, false, then, {200, 20}, {400, 570}},
      {"opened there", {400, 570, 200, 20}, false, then, {200, 100}, {400, 570}},
      {"opened at the screen's edge", {400, 770, 200, 20}, true, then, {200, 100}, {400, 700}},
  };
  for (const auto& [what, left, isOnChat, now, size, place] : cases)
    EXPECT_EQ((LeftPlace{left, then.room, then.screen, isOnChat}.in(now, size)), place) << what;
}

TEST_F(MiniWindowTest, TheLatestOfThoseThatFloatIsInFrontAlsoInTheNextGame) {
  auto a = start("a"), b = start("b");
  for (const auto& window : {a, b}) window->setParent(screen.get());
  a->close();
  a->open();
  EXPECT_EQ(idsIn(screen.get()).back(), "a");
  for (const auto& window : {a, b}) window->destroy();
  a = start("a"), b = start("b");
  EXPECT_EQ(idsIn(screen.get()).back(), "a");
}

TEST_F(MiniWindowTest, AFoldedWindowAtTheLowerEdgeOpensInSight) {
  auto window = make("a", screen.get());
  window->minimize();
  window->setPosition({300, 580});
  window->maximize();
  EXPECT_EQ(window->rect(), (Rect{300, 500, 200, 100}));
  window->minimize();  // the button stays under the mouse
  EXPECT_EQ(window->position(), Point(300, 500));
}

TEST_F(MiniWindowTest, AFoldedWindowOpensWhereItsTitleStands) {
  const Ref<Widget> room = addRoomAndChat();
  auto window = make("a", screen.get());
  window->minimize();
  window->setPosition({300, 470});
  for (const int height : {100, 20, 100}) {
    height == 100 ? window->maximize() : window->minimize();
    EXPECT_EQ(window->rect(), (Rect{300, 470, 200, height}));  // though it covers the chat while it is open
  }
  window->setPosition({300, 400});
  window->minimize();
  for (const int height : {300, 500}) {
    const Surroundings before = MiniWindow::surroundings(*screen);
    room->setRect({0, 0, 800, height});
    window->followRoom(MiniWindow::surroundings(*screen), before);
    EXPECT_EQ(window->position(), Point(300, height - 100));
    window->maximize();
    EXPECT_EQ(window->position(), Point(300, height - 100));
    window->minimize();
  }
}

TEST_F(MiniWindowTest, WhatOlderClientsHaveLeftOnTheChatStaysThere) {
  const Ref<Widget> room = addRoomAndChat();
  const auto left = [](const char* position) {
    return Record{{"parentId", "screen"}, {"room", "200 0 400 700"}, {"position", position}};
  };
  settings().set("CharMiniWindows", Record{{"Rook", Record{{"low", left("300 700")}, {"high", left("300 600")}}}});
  EXPECT_EQ(start("low")->rect().bottom(), 600);
  EXPECT_EQ(start("high")->rect().bottom(), 500);
}

TEST_F(MiniWindowTest, AFullColumnLowersAndHidesWindowsForAsLongAsItHasTo) {
  auto a = make("a", right), b = make("b", right), c = make("c", right);
  b->setHeight(300);
  EXPECT_EQ(b->height(), 300);
  EXPECT_EQ(b->saved("height"), Value(300));
  EXPECT_EQ(c->height(), 50);
  EXPECT_TRUE(c->saved("height").isNone());
  b->setHeight(100);
  EXPECT_EQ(c->height(), 100);

  std::string heard;
  connect(nullptr, c->closed, [&] { heard += "closed "; });
  connect(nullptr, c->opened, [&] { heard += "opened "; });
  auto d = make("d", right);
  for (const auto& window : {a, b, c, d}) window->disableResize();
  d->setHeight(150);
  d->open();
  EXPECT_FALSE(c->isShown());
  EXPECT_TRUE(c->isWanted());
  EXPECT_TRUE(c->saved("closed").isNone());
  EXPECT_EQ(right->fits(*c, 20, 0), 50);
  EXPECT_EQ(right->fits(*c, 25, 0), -1);
  EXPECT_EQ(right->fits(*c, 5, 10), 36);
  d->close();
  EXPECT_TRUE(c->isShown());
  EXPECT_EQ(heard, "closed opened ");

  d->open();
  c->close();  // it was hidden already, and now stays so
  d->close();
  EXPECT_FALSE(c->isShown());
}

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

TEST_F(MiniWindowTest, WhatAMessageOpensIsKeptOnceThePlayerHasUsedIt) {
  auto other = make("a", right), quests = make("b");
  const auto openByMessage = [&] {
    quests->hide();
    quests->openWhenThereIsRoom();
    right->saveChildren();
    EXPECT_TRUE(quests->isShown());
  };
  openByMessage();
  EXPECT_TRUE(quests->isNew());
  quests->setupOnStart();  // the next game
  turn();
  EXPECT_FALSE(quests->isShown());
  openByMessage();
  quests->minimize();
  EXPECT_EQ(quests->saved("index"), Value(2));
  quests->setupOnStart();
  turn();
  EXPECT_TRUE(quests->isShown() && quests->isMinimized());
}

TEST_F(MiniWindowTest, GuestsStandInTheOrderOfTheirOwnColumn) {
  auto own = make("own", left), a = make("a", right), b = make("b", right), c = make("c", right);
  right->saveChildren();
  for (const auto& guest : {c, a, b}) guest->moveAsGuest(*left);
  EXPECT_THAT(idsIn(left), ElementsAre("own", "a", "b", "c"));
  left->saveChildren();
  left->orderSoon();
  turn();
  EXPECT_THAT(idsIn(left), ElementsAre("own", "a", "b", "c"));
  b->moveHome();
  EXPECT_EQ(b->column(), right);

  // While their column is hidden, the next login finds them alike.
  for (const auto& window : {own, a, b, c}) window->destroy();
  right->hide();
  MiniWindowContainer::columnFor = [this](const MiniWindow&, bool) { return left; };
  c = start("c"), a = start("a"), own = start("own"), b = start("b");
  turn();
  EXPECT_THAT(idsIn(left), ElementsAre("own", "a", "b", "c"));
  right->show();
  for (const auto& guest : {c, b, a}) guest->moveHome();
  EXPECT_THAT(idsIn(right), ElementsAre("a", "b", "c"));
}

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
  EXPECT_GT(box->position().x, 500);
}

TEST_F(MiniWindowTest, ItsBorderChangesItsHeightWithinBounds) {
  auto window = make("a", right);
  auto& border = window->find<ResizeBorder>("bottomResizeBorder");
  auto pull = [&](int to) {
    const Point at = border.rect().center();
    drag(at, {at.x, to});
  };
  pull(202);
  EXPECT_EQ(window->height(), 204);
  pull(390);
  EXPECT_EQ(window->height(), 300);
  pull(1);
  EXPECT_EQ(window->height(), 50);
  EXPECT_EQ(window->saved("height"), Value(50));
  window->setContentHeight(320);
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

TEST_F(MiniWindowTest, InAFullColumnItGrowsAsFarAsTheMouseIsMoved) {
  auto a = make("a", right), b = make("b", right);
  a->setHeight(300);
  b->setHeight(150);
  a->open();  // what was opened last is made lower first
  EXPECT_EQ(a->height(), 250);
  look();
  const Point border = b->find("bottomResizeBorder").rect().center();
  InputRouter::the().pressMouse(border, MouseButton::Left);
  for (int moved : {1, 10, 20, 30}) InputRouter::the().moveMouse({border.x, border.y + moved});
  EXPECT_EQ(b->height(), 180);
  InputRouter::the().moveMouse(border);
  EXPECT_EQ(b->height(), 150);
  InputRouter::the().releaseMouse(border, MouseButton::Left);
}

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
