/*
 * Checks tab bars by the choices they announce, the tabs that are seen and the panel that the
 * content widget holds. Each bar comes from makeBar, which joins it to the shared content widget
 * and adds the text of every announced tab to `heard`, so "BCA" reads as three choices in order.
 * The plain bar comes first, then the movable one, whose tabs are 100 wide in a row of 300, so
 * that three fit.
 */
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"
#include "engine/toolkit/library/moveable_tab_bar.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TabsTest : public ToolkitTest {
 protected:
  TabsTest() {
    LayoutLoader::the().importStyle(R"(
Tabs < UITabBar
  size: 300 20
  layout: horizontalBox
TabsButton < UIWidget
  height: 20
  padding: 0 5
TabsPanel < UIWidget
Row < UIMoveableTabBar
  size: 300 20
  movable: true
RowButton < UIWidget
  height: 20
  tab-width: 100
  anchors.left: parent.left
RowPanel < UIWidget
)");
    content = load("UIWidget\n  position: 0 100\n  size: 200 100\n");
  }
  template <class T>
  Ref<T> makeBar(const std::string& style) {
    const Ref<Widget> made = load(style + "\n");
    Ref<T> bar(static_cast<T*>(made.get()));
    bar->setContentWidget(content.get());
    // Connected while the bar is still empty, so the choice of the first added tab is heard too.
    connect(nullptr, bar->tabChanged, [this](TabBar&, Widget& tab) { heard += tab.text(); });
    return bar;
  }
  /// The tabs that are seen, from left to right.
  static std::string seen(const TabBar& bar) {
    std::string texts;
    for (Widget* tab : bar.tabs())
      if (tab->isShown()) texts += tab->text();
    return texts;
  }
  // Empties the record as well, so that the next check sees only what came after this one.
  std::string takeHeard() { return std::exchange(heard, {}); }

  Ref<Widget> content;
  std::string heard;
};

TEST_F(TabsTest, TheChosenTabShowsItsPanel) {
  auto bar = makeBar<TabBar>("Tabs");
  Widget &a = bar->addTab("A"), &b = bar->addTab("B");
  const Ref<Widget> own = make<Widget>();
  Widget& c = bar->addTab("C", own);
  // The first tab is chosen as it is added; B and C do not change that.
  EXPECT_THAT(takeHeard(), "A");
  EXPECT_EQ(content->children().back()->rect(), Rect(0, 100, 200, 100));
  // The click has to clear this mark as well as choose the tab.
  b.setOn(true);
  click(b.rect().center());
  EXPECT_TRUE(b.isChecked());
  EXPECT_FALSE(b.isOn());
  EXPECT_FALSE(a.isChecked());
  bar->selectNextTab();
  // Only the chosen tab's panel is in the content widget; C brought its own.
  EXPECT_THAT(content->children(), ElementsAre(own));
  bar->selectNextTab();
  EXPECT_EQ(takeHeard(), "BCA");
  // Goes round from A, the first, to C, so that the chosen tab is the one removed and its
  // neighbour B follows.
  bar->selectPrevTab();
  bar->removeTab(&c);
  EXPECT_TRUE(own->isDestroyed());
  EXPECT_EQ(bar->currentTab(), &b);
  // Tabs are found by their text whatever its case.
  EXPECT_EQ(bar->tab("a"), &a);
  takeHeard();
  bar->clearTabs();
  // B was chosen, so the choice passed to A before A went too; that no tab is left is not
  // announced.
  EXPECT_EQ(takeHeard(), "A");
  EXPECT_EQ(bar->currentTab(), nullptr);
  EXPECT_THAT(content->children(), IsEmpty());
}

// The panel of B is never shown, as A stays chosen, and the widget that owned the running code is
// destroyed before the bar. The panel must still go with the bar.
TEST_F(TabsTest, APanelGoesWithItsTabAfterTheCodeThatAddedItHasEnded) {
  auto bar = makeBar<TabBar>("Tabs");
  const Ref<Widget> code = make<Widget>(), hidden = make<Widget>();
  {
    const CodeOwnerScope running(code.get());
    bar->addTab("A");
    bar->addTab("B", hidden);
  }
  code->destroy();
  bar->destroy();
  EXPECT_TRUE(hidden->isDestroyed());
}

TEST_F(TabsTest, AHandlerMayChooseAnotherTab) {
  auto bar = makeBar<TabBar>("Tabs");
  Widget &a = bar->addTab("A"), &b = bar->addTab("B"), &c = bar->addTab("C");
  // Chooses C while the choice of B is still being announced. When the outer selectTab returns, it
  // must not put B back or leave two tabs checked.
  connect(nullptr, bar->tabChanged, [&](TabBar&, Widget& tab) {
    if (&tab == &b) bar->selectTab(&c);
  });
  bar->selectTab(&b);
  EXPECT_EQ(bar->currentTab(), &c);
  EXPECT_FALSE(b.isChecked());
  EXPECT_FALSE(a.isChecked());
}

TEST_F(TabsTest, TabsThatDoNotFitWaitBesideTheRow) {
  auto bar = makeBar<MoveableTabBar>("Row");
  for (const char* name : {"A", "B", "C", "D", "E"}) bar->addTab(name);
  EXPECT_EQ(seen(*bar), "ABC");
  auto previous = make<Widget>(), next = make<Widget>();
  bar->setNavigation(previous.get(), next.get());
  // A is chosen and is the first, so there is nothing before it.
  EXPECT_FALSE(previous->isEnabled());
  bar->selectTab(bar->tab("E"));
  // E takes the last of the three places, and C waits behind it: the order is now A B E C D.
  EXPECT_EQ(seen(*bar), "ABE");
  next->click();
  // The row moves on by one place to show C, and A leaves on the left.
  EXPECT_EQ(seen(*bar), "BEC");
  bar->setWidth(100);
  EXPECT_EQ(seen(*bar), "C");  // the chosen one is always seen
  bar->setWidth(400);
  EXPECT_EQ(seen(*bar), "BECD");
  next->click();
  // D is the last tab; the button stops there, while selectNextTab() goes round.
  EXPECT_FALSE(next->isEnabled());
  bar->selectNextTab();  // from the last to the first
  EXPECT_EQ(seen(*bar), "ABEC");
  bar->removeTab(bar->tab("A"));
  EXPECT_EQ(seen(*bar), "BECD");
  EXPECT_EQ(bar->currentTab()->text(), "B");
  // A tab is 100 wide at most and shrinks with a narrower bar, down to nothing at 0.
  for (const int width : {60, 0, 100}) {
    bar->setWidth(width);
    EXPECT_EQ(bar->currentTab()->width(), width) << "what is beside the bar is not covered";
  }
}

TEST_F(TabsTest, TabsAreArrangedAlsoWhereTheyAreNotSeen) {
  auto bar = makeBar<MoveableTabBar>("Row");
  for (const char* name : {"A", "B", "C", "D", "E"}) bar->addTab(name);
  // A is not in the list and comes behind those that are, which makes the order E D C B A. The row
  // shows its end because A is chosen.
  bar->arrange({bar->tab("E"), bar->tab("D"), bar->tab("C"), bar->tab("B")});
  EXPECT_EQ(seen(*bar), "CBA") << "the chosen one is the last";
  bar->selectTab(bar->tab("E"));
  EXPECT_EQ(seen(*bar), "EDC");
}

TEST_F(TabsTest, ANeighbourInSightFollowsARemovedTab) {
  auto bar = makeBar<MoveableTabBar>("Row");
  for (const char* name : {"A", "B", "C", "D"}) bar->addTab(name);
  bar->selectTab(bar->tab("C"));
  EXPECT_EQ(seen(*bar), "ABC");
  bar->removeTab(bar->tab("C"));
  // D waits out of sight behind C, yet B is chosen because it is already seen.
  EXPECT_EQ(bar->currentTab()->text(), "B");
}

TEST_F(TabsTest, ATabIsDraggedToAnotherPlaceOrToAnotherWidget) {
  auto bar = makeBar<MoveableTabBar>("Row");
  for (const char* name : {"A", "B", "C"}) bar->addTab(name);
  auto& router = InputRouter::the();
  router.pressMouse({10, 10}, MouseButton::Left);
  // Past the middle of the second place, so A and B change places while the button is still held.
  router.moveMouse({120, 10});
  EXPECT_EQ(seen(*bar), "BAC");
  router.moveMouse({500, 10});
  EXPECT_EQ(seen(*bar), "BCA");
  // The tab was gripped 10 from its left edge, so it floats at 500 - 10.
  EXPECT_EQ(bar->tab("A")->rect().x, 490);  // it floats
  router.releaseMouse({500, 10}, MouseButton::Left);
  // Let go, it settles in the third place, at 2 * 100.
  EXPECT_EQ(bar->tab("A")->rect().x, 200);

  std::string dropped;
  bar->setDropTarget(content.get(), [&](Widget& tab) { dropped = tab.text(); });
  router.pressMouse({10, 10}, MouseButton::Left);
  router.moveMouse({20, 150});
  // The border marks the drop target while a tab is held over it; content covers y 100 to 200.
  EXPECT_EQ(content->looks().borderWidth.top, 1);
  router.releaseMouse({20, 150}, MouseButton::Left);
  EXPECT_EQ(dropped, "B");
  EXPECT_EQ(content->looks().borderWidth.top, 0);

  router.pressMouse({10, 10}, MouseButton::Left);
  router.moveMouse({20, 150});
  // Removing a tab in mid-drag has to end the drag and take the mark off the target; the release
  // that follows finds nothing held.
  bar->removeTab(bar->tab("B"));  // its channel was closed
  EXPECT_EQ(content->looks().borderWidth.top, 0);
  router.releaseMouse({20, 150}, MouseButton::Left);
}

TEST_F(TabsTest, ABlinkingTabStaysMarkedUntilItIsChosen) {
  auto bar = makeBar<MoveableTabBar>("Row");
  Widget &a = bar->addTab("A"), &b = bar->addTab("B");
  // A is the chosen tab, so there is nothing to call attention to.
  bar->blinkTab(&a);
  EXPECT_FALSE(a.isOn());
  bar->blinkTab(&b);
  EXPECT_TRUE(b.isOn());
  bar->selectTab(&b);
  EXPECT_FALSE(b.isOn());
  // The field holds a widget here and not an event; choosing the tab must cope with that and clear
  // it.
  a.setField("blinkEvent", Value(&b));  // as a script may
  bar->selectTab(&a);
  EXPECT_TRUE(a.field("blinkEvent").isNone());
  MouseButton with = MouseButton::None;
  Widget& c = bar->addTab("C", nullptr, [&](Widget&, Point, MouseButton button) { with = button; });
  click(c.rect().center(), MouseButton::Right);
  EXPECT_EQ(with, MouseButton::Right);
}

}  // namespace
}  // namespace qn
