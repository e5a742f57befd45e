/*
 * Tests popup menus, and combo boxes that open such menus as their lists. MenuTest brings in the
 * styles and a menu of two options that note their text when chosen; ComboBoxTest builds on it and
 * notes each change that a box tells. Clicks aim at options by position, which works because the
 * buttons are 20 high and stacked from the top of the menu. Only one menu can be open at a time,
 * so a test has to end one before it displays the next.
 */
#include "engine/base/event_loop.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/popup_scroll_menu.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MenuTest : public ToolkitTest {
 protected:
  MenuTest() {
    // Expected sizes and click positions rest on these numbers: changing the height of 20 of a
    // button moves the options away from the points that the tests click.
    LayoutLoader::the().importStyle(R"(
Menu < UIPopupMenu
  width: 50
  layout:
    type: verticalBox
    fit-children: true
MenuButton < UIButton
  height: 20
MenuShortcutLabel < UILabel
  anchors.right: parent.right
MenuCheckBox < UICheckBox
  height: 20
HorizontalSeparator < UIWidget
  height: 2
ScrollArea < UIScrollArea
  layout: verticalBox
VerticalScrollBar < UIScrollBar
  width: 12
  step: 40
  UIWidget
    id: decrementButton
  UIWidget
    id: incrementButton
  UIWidget
    id: sliderButton
ScrollMenu < UIPopupScrollMenu
  width: 50
ScrollMenuButton < MenuButton
Box < UIComboBox
  size: 120 20
BoxPopupMenu < Menu
BoxPopupMenuButton < MenuButton
BoxPopupScrollMenu < ScrollMenu
BoxPopupScrollMenuButton < MenuButton
)");
  }
  // The menu is not displayed yet, so that a test can add more options below these two, from 40
  // on.
  Ref<PopupMenu> makeMenu(const std::string& style = "Menu") {
    auto menu = Widget::create<PopupMenu>(style);
    for (std::string text : {"Look", "Use"}) menu->addOption(text, [this, text] { chosen.push_back(text); });
    return menu;
  }
  std::vector<std::string> chosen;
};

TEST_F(MenuTest, ChoosingEndsTheMenuAndThenActs) {
  auto menu = makeMenu();
  menu->addOption(
      "Trade", [this] { chosen.push_back("Trade"); }, "Ctrl+T", true);
  Weak<PopupMenu> next;
  // The menu has to be gone before the action runs, or the action could not open another one.
  menu->addOption("More", [&] {
    EXPECT_TRUE(menu->isDestroyed());
    auto more = makeMenu();
    EXPECT_TRUE(more->display(Point{}));
    next = more;
  });
  ASSERT_TRUE(menu->display(Point{100, 100}));
  EXPECT_EQ(menu->width(), 190);
  // Trade is the third option, from 140 to 160. A disabled option neither acts nor ends the menu.
  click({110, 150});  // disabled
  EXPECT_FALSE(menu->isDestroyed());
  click({110, 170});
  ASSERT_TRUE(next);
  click({10, 30});
  // The variable inside the action went out of scope long ago, so this weak reference shows that
  // nothing keeps an ended menu alive.
  EXPECT_FALSE(next);
  EXPECT_THAT(chosen, ElementsAre("Use"));
}

TEST_F(MenuTest, WhateverElseThePlayerDoesEndsIt) {
  auto window = load("UIWidget\n  size: 50 50\n");
  window->focus();
  auto other = load("UIWidget\n  position: 60 0\n  size: 50 50\n");
  bool isOtherPressed = false;
  connect(nullptr, other->mousePressed, [&] { isOtherPressed = true; });
  window->focus();
  auto open = [&] {
    auto menu = makeMenu();
    EXPECT_TRUE(menu->display(Point{300, 300}));
    return menu;
  };
  auto menu = open();
  auto second = makeMenu();
  // A second menu does not replace the first: it is refused and destroyed, and the first stays
  // open.
  EXPECT_FALSE(second->display(Point{}));
  EXPECT_TRUE(second->isDestroyed());
  EXPECT_FALSE(menu->isDestroyed());
  // The point lies in the other widget, but the click is used up by ending the menu and does not
  // reach it.
  click({70, 10});
  EXPECT_TRUE(menu->isDestroyed());
  EXPECT_FALSE(isOtherPressed);

  menu = open();
  key(KeyEscape);
  EXPECT_TRUE(menu->isDestroyed());
  EXPECT_TRUE(window->isFocused());  // the keys are back where they were

  menu = open();
  // Ends only a menu that is marked as the game menu, so the first call leaves this one open.
  PopupMenu::closeGameMenu();
  EXPECT_FALSE(menu->isDestroyed());
  menu->setGameMenu(true);
  PopupMenu::closeGameMenu();
  EXPECT_TRUE(menu->isDestroyed());

  menu = open();
  root().setSize({700, 500});
  Interface::the().paint();
  EXPECT_TRUE(menu->isDestroyed());
  // A menu without options is not displayed.
  EXPECT_FALSE(Widget::create<PopupMenu>("Menu")->display(Point{}));
}

TEST_F(MenuTest, EveryMenuFitsOnTheScreen) {
  auto menu = makeMenu();
  menu->display(Point{750, 590});
  // The window is 800 by 600, so a menu of 190 by 40 is pushed back to 800 - 190 = 610 and 600 -
  // 40 = 560.
  EXPECT_EQ(menu->rect(), Rect(610, 560, 190, 40));
  menu->destroy();
  auto list = makeMenu("ScrollMenu");
  list->setSize({100, 90});
  list->display(Point{750, 590});
  // Here the menu ends at its point instead: 750 - 100 = 650 and 590 - 90 = 500.
  EXPECT_EQ(list->rect(), Rect(650, 500, 100, 90));  // to the other side of its point
}

TEST_F(MenuTest, AMenuHigherThanTheWindowScrolls) {
  auto menu = makeMenu();
  for (int i = 0; i < 40; ++i) menu->addOption(std::to_string(i), [this, i] { chosen.push_back(std::to_string(i)); });
  menu->display(Point{300, 300});
  EXPECT_EQ(menu->rect(), Rect(300, 0, 190, 600));
  Interface::the().paint();
  // The 42 options need 840, so 240 of them are hidden. Scrolled to the end, 590 lies at 830 in
  // the content, which is the last option, the one with the text 39.
  for (int i = 0; i < 20; ++i) InputRouter::the().turnWheel({350, 300}, MouseWheel::Down);
  click({350, 590});
  EXPECT_THAT(chosen, ElementsAre("39"));
}

TEST_F(MenuTest, ACheckBoxTellsItsNewState) {
  auto menu = makeMenu();
  // Begins as true like the box, so that only the call with the new state can make it false.
  bool state = true;
  menu->addCheckBox("Follow", true, [&](bool on) { state = on; });
  menu->display(Point{});
  click({10, 50});
  EXPECT_FALSE(state);
  EXPECT_TRUE(menu->isDestroyed());
}

TEST_F(MenuTest, ScriptsHearWhereTheMenuWasAndWhichBoxChanged) {
  Point where;
  bool state = false;
  auto open = [&] {
    auto menu = Widget::create<PopupMenu>("Menu");
    menu->call("addOption", List{"Walk here", toCallable([&](Point at) { where = at; })});
    // The state becomes true only if the box is passed along as well.
    menu->call("addCheckBox", List{"Follow", false, toCallable([&](Widget* box, bool on) { state = on && box; })});
    menu->call("display", List{toValue(Point{30, 40})});
  };
  open();
  click({40, 50});
  // The script gets the point where the menu was displayed, not the one that was clicked.
  EXPECT_EQ(where, Point(30, 40));
  open();
  click({40, 70});
  EXPECT_TRUE(state);
}

class ComboBoxTest : public MenuTest {
 protected:
  Ref<ComboBox> makeBox(const std::string& attributes = {}) {
    const Ref<Widget> made = load("Box\n" + attributes);
    Ref<ComboBox> box(static_cast<ComboBox*>(made.get()));
    // Connected after loading, so the first choice among options from the layout is not heard.
    connect(nullptr, box->optionChanged,
            [this](const std::string& text, const Value& data) { heard.push_back(text + "=" + data.asText()); });
    return box;
  }
  // Empties the record, so that each expectation covers just what has happened since the one
  // before.
  std::vector<std::string> takeHeard() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

TEST_F(ComboBoxTest, OptionsComeAndGo) {
  auto box = makeBox();
  box->addOption("a", 1);
  box->addOption("b", 2);
  box->addOption("b", "2");
  // The first option of an empty box becomes the current one, and this is told; further ones
  // change nothing.
  EXPECT_THAT(takeHeard(), ElementsAre("a=1"));
  box->setCurrentOption("b");
  EXPECT_EQ(box->currentIndex(), 1);
  EXPECT_EQ(box->get("currentIndex"), Value(2));  // scripts count from 1
  box->setCurrentOption("b");                     // equal texts take turns
  EXPECT_EQ(box->currentIndex(), 2);
  // The true keeps this change silent: the two entries below come from the two calls by text
  // before it.
  box->setCurrentOptionByData(2, true);
  EXPECT_EQ(box->currentIndex(), 1);
  EXPECT_THAT(takeHeard(), ElementsAre("b=2", "b=2"));
  // The current option moves from index 1 to 0 but is still the same one, so nothing is told.
  box->removeOption("a");
  EXPECT_EQ(box->currentIndex(), 0);
  EXPECT_THAT(takeHeard(), IsEmpty());
  // Of the equal texts the current one goes. The other takes its place, which is a change although
  // text and data read the same.
  box->removeOption("b");
  EXPECT_THAT(takeHeard(), ElementsAre("b=2"));
  box->removeOption("b");  // the last one
  EXPECT_EQ(box->text(), "");
  EXPECT_EQ(box->currentOption(), nullptr);
  box->addOption("c");
  EXPECT_EQ(box->text(), "c");
}

TEST_F(ComboBoxTest, TheOptionThatWasClickedIsChosen) {
  // The text 007 has to keep its zeros, and the equal names can be told apart only by their data.
  auto box = makeBox("  options: [Rook, Rook, 007]\n  data: [1, 2, true]\n");
  click({10, 10});
  EXPECT_TRUE(box->isOn());
  Widget* menu = root().children().back().get();
  EXPECT_EQ(menu->rect(), Rect(0, 20, 120, 60));
  click({10, 50});
  EXPECT_EQ(box->currentIndex(), 1);
  EXPECT_FALSE(box->isOn());
  EXPECT_THAT(takeHeard(), ElementsAre("Rook=2"));
  click({10, 10});
  click({10, 50});  // it is the current one already
  EXPECT_THAT(takeHeard(), IsEmpty());
  InputRouter::the().turnWheel({10, 10}, MouseWheel::Down);
  // At the last option the wheel changes nothing, but the box still consumes it.
  EXPECT_TRUE(InputRouter::the().turnWheel({10, 10}, MouseWheel::Down));
  EXPECT_THAT(takeHeard(), ElementsAre("007=true"));
  box->clearOptions();
  // Without options there is no list to open, so the box does not stay on.
  click({10, 10});
  EXPECT_FALSE(box->isOn());
}

TEST_F(ComboBoxTest, ArrowsAndEnterChooseInTheList) {
  auto box = makeBox("  options: [a, b, c]\n");
  box->setCurrentIndex(1);
  takeHeard();
  // The cases build on each other, each starting from the option chosen before. The ends do not
  // wrap: from c, three times Up stops at a, and Down then leads to b.
  const std::pair<std::vector<int>, const char*> cases[] = {
      {{}, "b"}, {{KeyDown}, "c"}, {{KeyDown}, "c"}, {{KeyUp, KeyUp, KeyUp, KeyDown}, "b"}};
  for (const auto& [keys, chosen] : cases) {
    click({10, 10});
    for (int code : keys) key(code);
    EXPECT_EQ(box->isOn(), true);
    key(KeyEnter);
    EXPECT_EQ(box->isOn(), false);
    EXPECT_EQ(box->text(), chosen);
  }
  // Moving through the list tells nothing; only Enter does, and only if the option differs from
  // the current one.
  EXPECT_THAT(takeHeard(), ElementsAre("c=nil", "b=nil"));
}

TEST_F(ComboBoxTest, TheListShowsTheCurrentOptionAndNeverLiesOverItsBox) {
  for (const char* kind : {"", "  menu-scroll: true\n"})
    for (int y : {0, 300, 580}) {
      auto box = makeBox(kind);
      box->setPosition({0, y});
      for (int i = 0; i < 40; ++i) box->addOption(std::to_string(i));
      box->setCurrentIndex(35);
      click({10, y + 10});
      const Ref<Widget> list = root().children().back();
      EXPECT_TRUE(list->rect().intersection(box->rect()).isEmpty()) << y;
      EXPECT_EQ(root().rect().intersection(list->rect()), list->rect()) << y;
      // The marked option is the innermost focused widget; it has to be scrolled into sight when
      // the list opens.
      const Widget* marked = list.get();
      while (marked->focusedChild()) marked = marked->focusedChild();
      EXPECT_EQ(marked->text(), "35");
      EXPECT_EQ(list->rect().intersection(marked->rect()), marked->rect()) << y;
      box->destroy();
      EXPECT_TRUE(list->isDestroyed());
    }
}

TEST_F(ComboBoxTest, TheClickedOptionIsTakenWhereverItNowStandsOrNone) {
  for (const auto& [now, chosen] : {std::pair("[Look, Destroy, Keep]", "Look"), {"[Look, Keep, Sell]", "Sell"}}) {
    auto box = makeBox("  options: [Keep, Sell, Look]\n");
    click({10, 10});
    // The options change while the list is open, and the click is on Sell, the second one shown.
    // The first set lacks it, so nothing is chosen, not even Destroy in its place; in the second
    // set it is found at the end.
    box->set("options", now);
    click({10, 50});
    EXPECT_EQ(box->text(), chosen);
    box->destroy();
  }
}

TEST_F(ComboBoxTest, TheListEndsWhenItsBoxGoesOutOfSight) {
  auto window = load("UIWidget\n  size: 200 200\n  Box\n    options: [a, b]\n");
  click({10, 10});
  const Ref<Widget> list = root().children().back();
  // The list belongs to the root and not to the window, so hiding the window does not simply hide
  // it along.
  ASSERT_NE(list.get(), window.get());
  window->hide();
  EXPECT_TRUE(list->isDestroyed());
}

TEST_F(ComboBoxTest, AMenuOfManyOptionsScrolls) {
  auto box = makeBox("  menu-scroll: true\n  menu-height: 60\n  options: [a, b, c, d]\n");
  click({10, 10});
  auto* menu = root().children().back().get();
  // Three of the four options fit into the menu height of 60.
  EXPECT_EQ(menu->size(), Size(120, 60));
  click({10, 45});
  EXPECT_EQ(box->text(), "b");
}

}  // namespace
}  // namespace qn
