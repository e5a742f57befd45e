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
  static void resize(Size size) {
    root().setSize(size);
    root().updateLayout();
  }
  static Widget* box() {
    for (const Ref<Widget>& child : root().children())
      if (dynamic_cast<MessageBox*>(child.get())) return child.get();
    return nullptr;
  }
  static Ref<MiniWindow> window(int height) {
    const auto window = Widget::create<MiniWindow>("MiniWindow");
    window->WindowWidget::setHeight(height);
    return window;
  }
};

TEST_F(GameInterfaceTest, ShowsWhileAGameRuns) {
  EXPECT_FALSE(screen().rootPanel().isVisible());
  bool wasReady = false;
  connect(owner.get(), session().gameStarted, [&] { wasReady = screen().rootPanel().isVisible(); });
  enter();
  EXPECT_TRUE(wasReady);
  EXPECT_EQ(screen().mapPanel().followed(), &player());
  session().forceLogout();
  EXPECT_FALSE(screen().rootPanel().isVisible());
}

TEST_F(GameInterfaceTest, AWindowOpensWhereThereIsRoom) {
  enter();
  setOption(&Options::showRightExtraPanel, true);
  Widget &right = part("gameRightPanel"), &extra = part("gameRightExtraPanel"), &left = part("gameLeftPanel");
  const Ref<MiniWindow> first = window(600), second = window(600), third = window(600), fourth = window(100);
  for (const Ref<MiniWindow>& high : {first, second, third}) high->disableResize();
  for (const Ref<MiniWindow>& each : {first, second, third, fourth}) each->open();
  EXPECT_EQ(first->parent(), &right);
  EXPECT_EQ(second->parent(), &extra);
  EXPECT_EQ(third->parent(), &left);  // opened for it
  EXPECT_EQ(fourth->parent(), &right);
  EXPECT_FALSE(first->isShown());

  // A column that goes hands its windows over, and they come back as soon as there is room.
  setOption(&Options::showLeftPanel, false);
  EXPECT_EQ(third->parent(), &right);
  EXPECT_FALSE(third->isShown());
  fourth->close();
  first->close();
  EXPECT_TRUE(third->isShown());
  EXPECT_EQ(left.width(), 0);
  second->close();
  first->open();  // the left column stays closed
  EXPECT_EQ(first->parent(), &extra);
}

TEST_F(GameInterfaceTest, AWindowOpensWhereAllOfItHasRoom) {
  enter();
  setOption(&Options::showLeftPanel, true);
  const int height = part("gameRightPanel").height() * 2 / 3;
  const Ref<MiniWindow> lists = window(height), bag = window(height);
  lists->open();
  bag->open();
  EXPECT_EQ(lists->parent(), &part("gameRightPanel"));
  EXPECT_EQ(bag->parent(), &part("gameLeftPanel"));
}

TEST_F(GameInterfaceTest, AWindowOpensAgainWhereItWas) {
  enter();
  SavedWindows::the().character = [] { return "Ann"; };
  setOption(&Options::showLeftPanel, true);
  Widget& right = part("gameRightPanel");
  const Ref<MiniWindow> lists = window(right.height() * 2 / 3), skills = window(right.height() * 2 / 3);
  lists->setParent(&right);
  skills->setId("skills");
  skills->setParent(&right);
  skills->close();
  pass(1);
  EXPECT_EQ(lists->height(), right.height() * 2 / 3);
  skills->open();
  pass(1);
  EXPECT_EQ(skills->parent(), &right);  // the left column is empty, but nobody has put them there
  EXPECT_TRUE(lists->isShown() && skills->isShown());

  // A script has made it there, and he has never opened it.
  skills->close();
  pass(1);
  const Ref<MiniWindow> figures = window(right.height() * 2 / 3);
  figures->setId("figures");
  figures->hide();
  right.addChild(figures);
  figures->open();
  EXPECT_EQ(figures->parent(), &part("gameLeftPanel"));
}

TEST_F(GameInterfaceTest, AColumnThatIsOpenedTakesInWhatWaits) {
  enter();
  const Ref<MiniWindow> high = window(600), low = window(100);
  for (const Ref<MiniWindow>& each : {high, low}) each->disableResize();
  settings().set("leftColumnOffered", true);
  low->open();
  high->open();
  pass(1);
  EXPECT_FALSE(low->isShown());
  setOption(&Options::showLeftPanel, true);
  pass(1);
  EXPECT_TRUE(low->isShown());
  EXPECT_EQ(low->parent(), &part("gameLeftPanel"));
}

TEST_F(GameInterfaceTest, AColumnThatIsAddedAgainGetsItsWindowsBack) {
  enter();
  setOption(&Options::showLeftPanel, true);
  Widget &left = part("gameLeftPanel"), &right = part("gameRightPanel");
  const Ref<MiniWindow> skills = window(400), battle = window(400);
  for (const Ref<MiniWindow>& each : {skills, battle}) each->disableResize();
  skills->setParent(&left);
  battle->setParent(&right);
  for (const bool on : {false, true}) {
    setOption(&Options::showLeftPanel, on);
    pass(1);
    EXPECT_TRUE(battle->isShown());
    EXPECT_EQ(skills->isShown(), on);  // there is no room for both
  }
  EXPECT_EQ(skills->parent(), &left);
  EXPECT_EQ(battle->parent(), &right);
}

TEST_F(GameInterfaceTest, WhatAMessageOpensStaysWhereItHasRoom) {
  enter();
  setOption(&Options::showRightExtraPanel, true);
  const Ref<MiniWindow> quests = window(100), high = window(600);
  quests->hide();
  quests->openWhenThereIsRoom();
  part("gameRightPanel").addChild(high.get());
  high->open();  // it could be made lower, but not for a message
  std::set<const Widget*> places;
  for (int turn = 0; turn < 20; ++turn) {
    EventLoop::the().turn();
    root().updateLayout();
    if (turn > 9) places.insert(quests->parent());
  }
  EXPECT_THAT(places, testing::ElementsAre(&part("gameRightExtraPanel")));
  EXPECT_TRUE(quests->isShown());
  EXPECT_EQ(high->height(), 600);
}

TEST_F(GameInterfaceTest, AChosenColumnThatIsRemovedIsNoLongerChosen) {
  enter();
  setOption(&Options::showLeftPanel, true);
  part("gameSelectLeftColumn").click();
  EXPECT_EQ(&screen().columns().selected(), &part("gameLeftPanel"));
  setOption(&Options::showLeftPanel, false);
  EXPECT_EQ(&screen().columns().selected(), &part("gameRightPanel"));
  setOption(&Options::showLeftPanel, true);
  EXPECT_EQ(&screen().columns().selected(), &part("gameRightPanel"));
}

TEST_F(GameInterfaceTest, ArrowsAddAndRemoveColumns) {
  enter();
  const auto shown = [] {
    std::string columns;
    for (const char* id : {"gameLeftPanel", "gameLeftExtraPanel", "gameRightExtraPanel"})
      columns += part(id).isVisible() ? '1' : '0';
    return columns;
  };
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
  screen().nextViewMode();
  EventLoop::the().turn();
  EXPECT_EQ(told, "full not ");
  EXPECT_EQ(screen().mapPanel().rect(), before);
  EXPECT_TRUE(part("gameRightExtraPanel").isVisible());
  EXPECT_FALSE(part("gameLeftPanel").isVisible());
}

TEST_F(GameInterfaceTest, KeepsTheLineBetweenMapAndChat) {
  settings().set("game_interface", Record{{"splitterMarginBottom", 220}});
  Application::the().ran();
  enter();
  Widget& line = part("bottomSplitter");
  EXPECT_EQ(line.margin().bottom, 220);
  resize({1020, 300});  // too low for it
  EXPECT_LT(line.margin().bottom, 220);
  Application::the().exited();
  EXPECT_EQ(settings().node("game_interface").get("splitterMarginBottom"), Value(220));
  resize({1020, 644});
  EXPECT_EQ(line.margin().bottom, 220);
  settings().set("game_interface", Record{{"splitterMarginBottom", 300}});  // dragged in another client
  Application::the().exited();
  EXPECT_EQ(settings().node("game_interface").get("splitterMarginBottom"), Value(300));

  screen().mapPanel().zoomOut();
  setOption(&Options::dontStretchShrink, true);
  EXPECT_EQ(screen().mapPanel().zoom(), 11);
  EXPECT_EQ(screen().mapPanel().height(), 362);
  resize({1020, 800});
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
  EXPECT_EQ(first->rect(), firstPlace);
  EXPECT_EQ(third->rect(), thirdPlace);
  part("gameLeftPanel").addChild(first);
  screen().setViewMode(ViewMode::Framed);
  EXPECT_EQ(first->rect(), firstPlace);
  EXPECT_EQ(third->rect(), thirdPlace);
}

TEST_F(GameInterfaceTest, TheFullViewShowsTheWindowsOfHiddenColumns) {
  enter();
  setOption(&Options::showRightExtraPanel, true);
  const Ref<MiniWindow> first = window(100), second = window(60);
  for (const Ref<MiniWindow>& each : {first, second}) part("gameRightExtraPanel").addChild(each);
  screen().setViewMode(ViewMode::Full);
  EXPECT_TRUE(first->isVisible() && second->isVisible());
  const auto barsBegin = [this] {
    pass(1);
    return part("gameTopPanel").rect().x;
  };
  EXPECT_EQ(barsBegin(), 0);
  part("gameLeftPanel").addChild(first);
  EXPECT_EQ(barsBegin(), 176);
  part("gameRightPanel").addChild(first);
  screen().setViewMode(ViewMode::Framed);
  EXPECT_EQ(first->parent(), &part("gameRightExtraPanel"));
  EXPECT_LT(first->rect().y, second->rect().y);
}

TEST_F(GameInterfaceTest, WindowsComeBackFromTheFullViewInTheirOrder) {
  enter();
  setOption(&Options::showRightExtraPanel, true);
  std::vector<Ref<MiniWindow>> windows;
  for (int height : {300, 100, 90, 80}) {
    windows.push_back(window(height));
    part("gameRightExtraPanel").addChild(windows.back());
  }
  screen().setViewMode(ViewMode::Full);  // they are shared out between two columns
  pass(1);
  screen().setViewMode(ViewMode::Framed);
  pass(1);
  EXPECT_THAT(part("gameRightExtraPanel").children(), testing::ElementsAreArray(windows));
}

TEST_F(GameInterfaceTest, AWindowLeavesAColumnInWhichOnlyItsTitleFits) {
  enter();
  setOption(&Options::showLeftPanel, true);
  const Ref<MiniWindow> skills = window(200);
  skills->setParent(&part("gameRightPanel"));
  const auto columnWith = [&](int heightAbove) {
    screen().mainRightPanel().setHeight(heightAbove);
    root().updateLayout();
    pass(1);
    return skills->parent();
  };
  EXPECT_EQ(columnWith(610), &part("gameLeftPanel"));
  EXPECT_EQ(skills->height(), 200);
  EXPECT_EQ(columnWith(300), &part("gameRightPanel"));
}

TEST_F(GameInterfaceTest, TheFullViewsChatFollowsTheWindowsEdge) {
  enter();
  screen().setViewMode(ViewMode::Full);
  Widget& panel = screen().bottomPanel();
  for (const int higher : {0, 150}) {  // then it has more than the room below the character
    Rect chat = panel.rect();
    chat = {chat.x, chat.y - higher, chat.width, chat.height + higher};
    panel.setRect(chat);
    resize({1320, 844});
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
  part("gameBottomActionPanel").setHeight(68);
  for (const int y : {800, 100, 380}) {  // below him, above, and where his name stands
    const Rect left{900, y, 700, 150};
    chat.setRect(left);
    resize({1020, 644});
    const Rect bars = part("gameBottomActionPanel").rect(), he = screen().mapPanel().characterRect();
    EXPECT_FALSE(bars.united(chat.rect()).intersects(he)) << y;
    resize({1920, 1080});
    EXPECT_EQ(chat.rect(), left);
  }
}

TEST_F(GameInterfaceTest, FloatingWindowsKeepBesideBarsAndChatOfTheFullView) {
  resize({1320, 844});
  enter();
  screen().setViewMode(ViewMode::Full);
  const Ref<MiniWindow> skills = window(100);
  skills->setParent(&screen().rootPanel());
  skills->setPosition({176, 300});
  for (const int width : {37, 0}) {
    part("gameLeftActionPanel").setWidth(width);
    root().updateLayout();
    EXPECT_EQ(skills->position(), Point(176 + width, 300));
  }
  Widget& chat = screen().bottomPanel();
  chat.setRect({600, chat.rect().y, 400, chat.height()});
  const Point besideChat{176, chat.rect().y + 10};
  skills->setPosition(besideChat);
  for (const int lower : {20, 200, 0}) {
    resize({1320, 844 - lower});
    EXPECT_EQ(skills->position(), besideChat - Point(0, lower));
  }
  screen().setViewMode(ViewMode::Framed);  // where the chat has all its width
  root().updateLayout();
  EXPECT_LE(skills->rect().bottom(), part("gameBottomActionPanel").rect().y);
}

TEST_F(GameInterfaceTest, AWindowOnBarsWithoutChatMakesRoomWhenTheChatIsBack) {
  resize({1320, 844});
  enter();
  screen().setViewMode(ViewMode::Full);
  part("gameBottomActionPanel").setHeight(34);
  screen().bottomPanel().hide();
  root().updateLayout();
  const Ref<MiniWindow> skills = window(100);
  skills->setParent(&screen().rootPanel());
  const Point onBars{300, part("gameBottomActionPanel").rect().bottom() - 100};
  skills->setPosition(onBars);
  screen().bottomPanel().show();
  root().updateLayout();
  EXPECT_LE(skills->rect().bottom(), part("gameBottomActionPanel").rect().y);
  screen().bottomPanel().hide();
  root().updateLayout();
  EXPECT_EQ(skills->position(), onBars);
}

TEST_F(GameInterfaceTest, AWindowThatWasLaidOnTheChatStaysThere) {
  resize({1320, 844});
  enter();
  const Ref<MiniWindow> skills = window(100);
  skills->setParent(&screen().rootPanel());
  skills->setPosition({300, 740});
  const auto place = [&] {
    root().updateLayout();
    return skills->rect().bottom() - screen().rootPanel().rect().bottom();
  };
  setOption(&Options::showLeftPanel, true);
  EXPECT_EQ(place(), -4);
  part("gameBottomActionPanel").setHeight(68);
  EXPECT_EQ(place(), -4);
  resize({1020, 644});
  EXPECT_EQ(place(), -4);
  screen().setViewMode(ViewMode::Full);
  EXPECT_EQ(place(), -4);
}

TEST_F(GameInterfaceTest, TheFullViewsChatIsAsHighAsThePlayerWants) {
  resize({1020, 900});
  enter();
  const int wanted = screen().bottomPanel().height();
  setOption(&Options::dontStretchShrink, true);
  const int framed = screen().bottomPanel().height();
  EXPECT_GT(framed, wanted);
  screen().setViewMode(ViewMode::Full);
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
  sent();
  screen().logOut();
  screen().logOut();
  ASSERT_TRUE(box());
  EXPECT_EQ(sent(), "");
  box()->destroy();
  EXPECT_TRUE(Application::the().closeRequested());
  ASSERT_TRUE(box());
  session().forceLogout();
  EXPECT_FALSE(box());
  EXPECT_FALSE(Application::the().closeRequested());
}

TEST_F(GameInterfaceTest, ALimitedZoomSparesGameMasters) {
  screen().limitZoom();
  play();
  EXPECT_EQ(screen().mapPanel().maxZoomOut(), 11);
  session().forceLogout();
  openSession();
  enter();
  server(event::PlayerInfo{.gameMaster = true});
  pass(1);
  EXPECT_EQ(screen().mapPanel().maxZoomOut(), 513);
}

TEST_F(GameInterfaceTest, AClickMeansAPlaceOnTheCharactersFloor) {
  EXPECT_EQ(projectedToFloor(at(100, 100, 6), 7), at(99, 99, 7));
  EXPECT_EQ(projectedToFloor(at(100, 100, 8), 7), at(101, 101, 7));
  EXPECT_EQ(projectedToFloor(at(0, 0, 3), 7), at(0, 0, 7));
}

}  // namespace
}  // namespace qn::game_interface
