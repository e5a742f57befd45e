/*
 * Drives scroll bars with simulated mouse, wheel and key input and checks the values, slider
 * rectangles and scroll offsets that result. The first fixture loads bars from one layout with
 * fixed pixel sizes, so the expected numbers can be worked out by hand; the second puts such a bar
 * beside an area whose content is 100 pixels too tall. Input goes through the router at
 * coordinates that have to hit the intended part of the bar. When an area's content changes,
 * settle() runs before the bar is read.
 */
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"
#include "engine/graphics/keys.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/text_edit.h"
#include "engine/toolkit/toolkit_test.h"

// Scroll bars, and the areas and text edits that they move.

namespace qn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A bar of 100 pixels at the right of an area of 100 by 100; its buttons take 12 pixels at each end.
class ScrollTest : public ToolkitTest {
 protected:
  ScrollTest() {
    // The bar covers x from 100 to 112. The buttons take y from 0 to 12 and from 88 to 100, which
    // leaves a track of 76 pixels, in which a slider of 13 can travel 63.
    LayoutLoader::the().importStyle(R"(
Bar < UIScrollBar
  size: 12 100
  position: 100 0
  UIWidget
    id: decrementButton
    size: 12 12
    anchors.top: parent.top
  UIWidget
    id: incrementButton
    size: 12 12
    anchors.bottom: parent.bottom
  UIWidget
    id: sliderButton
    size: 12 13
    anchors.centerIn: parent
  UIWidget
    id: valueLabel
    phantom: true
    size: 12 12
)");
  }
  Ref<ScrollBar> makeBar(const std::string& attributes = {}) {
    const Ref<Widget> made = load("Bar\n" + attributes);
    // The cast relies on the Bar style, which is derived from UIScrollBar.
    Ref<ScrollBar> bar(static_cast<ScrollBar*>(made.get()));
    // Connected after loading, so what the attributes change is not in the list.
    connect(nullptr, bar->valueChanged, [this](std::int64_t value, double) { heard.push_back(value); });
    return bar;
  }
  static Rect slider(const Widget& bar) { return bar.find("sliderButton").rect(); }
  std::vector<std::int64_t> takeHeard() { return std::exchange(heard, {}); }

  std::vector<std::int64_t> heard;
  InputRouter& router = InputRouter::the();
};

TEST_F(ScrollTest, TheSliderTouchesTheButtonsAtTheEndsAndItsLengthTellsWhatIsSeen) {
  auto bar = makeBar();
  EXPECT_EQ(slider(*bar).height, 13);
  EXPECT_EQ(slider(*bar).center().y, 50);
  bar->setRange(0, 100);
  EXPECT_EQ(slider(*bar).y, 12);
  // 500 is cut to the maximum, and the slider ends where the lower button begins: 12 + 63 + 13 =
  // 88.
  bar->setValue(500);
  EXPECT_EQ(bar->value(), 100);
  EXPECT_EQ(slider(*bar).bottom(), 88);
  bar->setPixelsScroll(true);
  EXPECT_EQ(slider(*bar).height, 33);  // 76 of 177 pixels
  bar->setItems(4, 2);
  EXPECT_EQ(slider(*bar).height, 39);
  bar->setHeight(30);  // no room for a slider of the usual length
  EXPECT_EQ(slider(*bar), Rect(100, 12, 12, 6));
}

TEST_F(ScrollTest, BoundsPullEachOtherAndTheValue) {
  auto bar = makeBar();
  // The minimum comes first and lifts the value from 0 to 10; the maximum of 5 then takes the
  // minimum and the value down with it. So two changes are heard.
  bar->setRange(10, 5);
  EXPECT_EQ(bar->minimum(), 5);
  EXPECT_EQ(bar->maximum(), 5);
  EXPECT_THAT(takeHeard(), ElementsAre(10, 5));
  bar->setMinimum(20);
  EXPECT_EQ(bar->maximum(), 20);
  EXPECT_THAT(takeHeard(), ElementsAre(20));
}

TEST_F(ScrollTest, DraggingKeepsTheSliderUnderTheHand) {
  auto bar = makeBar("  maximum: 100\n  minimum: 0\n  show-value: true\n  symbol: %\n");
  // The slider begins at 12, so it is grabbed 3 pixels from its start, and a pointer at 47 puts it
  // at 44.
  router.pressMouse({105, 15}, MouseButton::Left);
  router.moveMouse({105, 47});
  EXPECT_EQ(slider(*bar).y, 12 + 32);
  EXPECT_EQ(bar->value(), 51);  // 32 of 63 pixels
  EXPECT_EQ(bar->find("valueLabel").text(), "51%");
  router.moveMouse({105, 500});
  // At the far end the slider begins at 75, and the grabbed spot is at 78. A pointer that comes
  // back to 90 is still beyond it, so the value must stay at 100.
  router.moveMouse({105, 90});
  EXPECT_EQ(bar->value(), 100);
  router.moveMouse({105, 15});
  router.releaseMouse({105, 15}, MouseButton::Left);
  EXPECT_EQ(bar->value(), 0);
}

TEST_F(ScrollTest, AClickOnTheTrackGoesToAMultipleOfTheStep) {
  auto bar = makeBar("  maximum: 100\n  minimum: 5\n  step: 10\n");
  click({105, 60});
  EXPECT_EQ(bar->value() % 10, 0);
  // A step of 10 in a range of 95 is about 6.6 of the 63 pixels, so rounding to a multiple shifts
  // the slider by at most 3.3.
  EXPECT_NEAR(static_cast<double>(slider(*bar).y), 60, 4);
  click({105, 12 + 1});
  // The minimum can be reached although 5 is no multiple of the step.
  EXPECT_EQ(bar->value(), 5);
}

TEST_F(ScrollTest, ABarWithTheKeysTakesANumberThatIsTyped) {
  const HeldClock clock;
  auto bar = makeBar("  maximum: 100\n  minimum: 1\n  focusable: true\n");
  click({105, 60});
  int hotkeys = 0;
  // Counts the keys that the bar lets through to the root.
  connect(bar.get(), root().keyPressed, [&] { return ++hotkeys > 0; });
  key(Key0 + 2);
  EXPECT_EQ(hotkeys, 0) << "the digit does something else too";
  for (const char* digit : {"2", "5"}) router.typeText(digit);
  EXPECT_EQ(bar->value(), 25);
  // After the pause a new number begins. Behind 25 the digits would make 2530, which the maximum
  // would cut to 100.
  passTime(2000);
  for (const char* digit : {"3", "0", "x"}) router.typeText(digit);
  EXPECT_EQ(bar->value(), 30);
  key(KeyBackspace);
  router.typeText("5");
  EXPECT_EQ(bar->value(), 35);
  // A click ends the number as well: 7 behind 35 would be 357, and so 100.
  click({105, 90});
  router.typeText("7");
  EXPECT_EQ(bar->value(), 7);
}

TEST_F(ScrollTest, TheOwnerCanRefuseWhateverThePlayerDoes) {
  auto bar = makeBar("  maximum: 100\n  minimum: 0\n");
  bool isAllowed = false;
  connect(nullptr, bar->canChangeValue, [&] { return isAllowed; });
  // Button, track, wheel and increment() must each ask the owner. Once allowed, the click on the
  // track alone leads beyond the middle.
  auto tryAll = [&] {
    click({105, 95});
    click({105, 60});
    router.turnWheel({105, 50}, MouseWheel::Down);
    bar->increment(3);
    return bar->value();
  };
  EXPECT_EQ(tryAll(), 0);
  isAllowed = true;
  EXPECT_GT(tryAll(), 50);
}

TEST_F(ScrollTest, TheWheelIsLeftToOthersWhereItChangesNothing) {
  auto bar = makeBar("  maximum: 2\n  minimum: 0\n");
  // False means that the bar did not use the wheel: at 0 it cannot go up, and after two steps down
  // it has reached 2.
  EXPECT_FALSE(router.turnWheel({105, 50}, MouseWheel::Up));
  EXPECT_TRUE(router.turnWheel({105, 50}, MouseWheel::Down));
  EXPECT_TRUE(router.turnWheel({105, 50}, MouseWheel::Down));
  EXPECT_FALSE(router.turnWheel({105, 50}, MouseWheel::Down));
  bar->setMouseScroll(false);
  // From 2 the value could still fall, so only the setting can be the reason here.
  EXPECT_FALSE(router.turnWheel({105, 50}, MouseWheel::Up));
}

TEST_F(ScrollTest, TheWheelTurnedUpLeadsToTheTopOrToGreaterAmounts) {
  const std::pair<const char*, std::int64_t> cases[] = {
      {"", 40},
      {"  orientation: horizontal\n  size: 100 12\n", 60},
      {"  orientation: horizontal\n  size: 100 12\n  inverted-view: true\n", 40}};
  for (const auto& [attributes, value] : cases) {
    auto bar = makeBar("  minimum: 0\n  maximum: 100\n  step: 10\n  value: 50\n" + std::string(attributes));
    // This point lies in the upright bar and also in the level one, which covers 100 to 200 by 0
    // to 12.
    router.turnWheel({105, 6}, MouseWheel::Up);
    EXPECT_EQ(bar->value(), value) << attributes;
    // The next bar takes the same place, so this one has to go first.
    bar->destroy();
  }
}

TEST_F(ScrollTest, AButtonMovesByWhatOneStepIsWorth) {
  auto bar = makeBar("  minimum: 0\n  maximum: 100\n  step: 25\n");
  click({105, 95});
  EXPECT_EQ(bar->value(), 25);
}

TEST_F(ScrollTest, AHeldButtonRepeatsUntilItComesUp) {
  auto bar = makeBar("  maximum: 1000\n  minimum: 0\n  auto-press-delay: 5\n  increment: 2\n");
  router.pressMouse({105, 95}, MouseButton::Right);
  router.releaseMouse({105, 95}, MouseButton::Right);
  EXPECT_EQ(bar->value(), 0);
  router.pressMouse({105, 95}, MouseButton::Left);
  EXPECT_EQ(bar->value(), 2);
  router.moveMouse({300, 300});  // also outside
  // The limit makes the test fail instead of running forever if the button does not repeat.
  for (int i = 0; i < 1000 && bar->value() < 8; ++i) EventLoop::the().turn(5);
  EXPECT_GE(bar->value(), 8);
  router.releaseMouse({300, 300}, MouseButton::Left);
  const auto value = bar->value();
  for (int i = 0; i < 10; ++i) EventLoop::the().turn(5);
  EXPECT_EQ(bar->value(), value);
}

/// An area of 100 by 100 with five rows of 40, and its bar.
class ScrollAreaTest : public ScrollTest {
 protected:
  Ref<ScrollArea> makeArea(const std::string& attributes = {}) {
    // The attributes land inside the UIScrollArea, so callers indent them by four spaces.
    const Ref<Widget> view =
        load("UIWidget\n  size: 112 100\n  UIScrollArea\n    id: area\n    size: 100 100\n" + attributes +
             "    vertical-scrollbar: bar\n    layout: verticalBox\n"
             "  Bar\n    id: bar\n    step: 30\n");
    Ref<ScrollArea> area(&view->find<ScrollArea>("area"));
    for (int i = 0; i < 5; ++i) load("UIWidget\n  height: 40\n", area.get());
    bar = &view->find<ScrollBar>("bar");
    settle();
    return area;
  }
  static void settle() {
    EventLoop::the().turn();
    Interface::the().paint();
  }
  Ref<ScrollBar> bar;
};

TEST_F(ScrollAreaTest, TheBarFollowsTheContent) {
  auto area = makeArea();
  EXPECT_EQ(bar->maximum(), 100);
  router.turnWheel({50, 50}, MouseWheel::Down);
  EXPECT_EQ(area->virtualOffset(), Point(0, 30));
  area->children()[0]->hide();  // a hidden row takes no room
  settle();
  // Four rows are left: 160 - 100 = 60. The margin below adds 10.
  EXPECT_EQ(bar->maximum(), 60);
  area->children()[1]->setMargin({10, 0, 0, 0});
  settle();
  EXPECT_EQ(bar->maximum(), 70);
  area->destroyChildren();
  settle();
  EXPECT_EQ(bar->maximum(), 0);
  EXPECT_EQ(area->virtualOffset(), Point());
}

TEST_F(ScrollAreaTest, AChosenChildIsBroughtIntoView) {
  auto area = makeArea();
  area->setVerticalScrollBar(nullptr);
  // Without a bar the area scrolls by itself, and a bar that is set afterwards takes over its
  // offset.
  area->ensureChildVisible(area->children()[4].get());
  area->setVerticalScrollBar(bar.get());
  EXPECT_EQ(bar->value(), 100);
  bar->setValue(0);
  // This hits the third row, from 80 to 120. The area scrolls only as far as it takes to show the
  // row whole, by 20.
  click({50, 90});
  EXPECT_EQ(bar->value(), 20);
  area->focusChild(area->children()[4].get(), FocusReason::Keyboard);
  EXPECT_EQ(bar->value(), 100);
  // The first row is out of sight, yet focus for this reason does not scroll to it, unlike focus
  // by the keyboard.
  area->focusChild(area->children()[0].get(), FocusReason::Other);
  EXPECT_EQ(bar->value(), 100);
  // The second row begins at 40, above the view, so it is brought to the upper edge.
  area->ensureChildVisible(area->children()[1].get());
  EXPECT_EQ(bar->value(), 40);
}

TEST_F(ScrollAreaTest, TheWheelOverANumberOrAChoiceScrollsThePage) {
  auto area = makeArea();
  const std::pair<const char*, const char*> cases[] = {
      {"UISpinBox\n  maximum: 9\n  value: 5\n", "getValue"},
      {"Bar\n  orientation: horizontal\n  minimum: 0\n  maximum: 9\n  value: 5\n", "getValue"},
      {"UIComboBox\n  options: [One, Two, Three]\n", "getCurrentIndex"}};
  for (const auto& [layout, read] : cases) {
    const Ref<Widget> control = load(std::string(layout) + "  height: 40\n", area.get());
    // As the first row the control lies under the pointer at (50, 20).
    area->moveChild(control.get(), 0);
    settle();
    bar->setValue(0);
    const Value before = control->call(read);
    router.turnWheel({50, 20}, MouseWheel::Down);
    EXPECT_EQ(bar->value(), 30) << layout;
    EXPECT_EQ(control->call(read), before) << layout;
    control->destroy();
  }
}

TEST_F(ScrollAreaTest, AListCanStayAtItsEnd) {
  auto area = makeArea("    always-scroll-maximum: true\n");
  EXPECT_EQ(bar->value(), 100);
  bar->setValue(20);
  // An update without new content leaves the bar where it was put. A sixth row takes it to the end
  // again, at 240 - 100 = 140.
  area->updateScrollBars();
  EXPECT_EQ(bar->value(), 20);
  load("UIWidget\n  height: 40\n", area.get());
  settle();
  EXPECT_EQ(bar->value(), 140);
  area->setInverted(true);
  EXPECT_EQ(bar->minimum(), -140);
  EXPECT_EQ(bar->value(), 0);
}

TEST_F(ScrollTest, ATextAndItsBarsMoveEachOther) {
  const Ref<Widget> view = load(R"(
UIWidget
  size: 112 100
  UITextEdit
    id: edit
    size: 100 40
    multiline: true
    vertical-scrollbar: bar
    horizontal-scrollbar: line
  Bar
    id: bar
    step: 5
  Bar
    id: line
)");
  EventLoop::the().turn();
  auto& edit = view->find<TextEdit>("edit");
  auto &bar = view->find<ScrollBar>("bar"), &line = view->find<ScrollBar>("line");
  EXPECT_EQ(bar.maximum(), 0);
  edit.setText("1\n2\n3\n4\n5\n6\n7\n8");
  const int overflow = edit.totalTextSize().height - 40;
  // One step of 5 back from the end has to stay within the range, or the check of the wheel would
  // prove nothing.
  ASSERT_GT(overflow, 10);
  EXPECT_EQ(bar.maximum(), overflow);
  edit.moveCursorToEnd();
  EXPECT_EQ(bar.value(), overflow);
  router.turnWheel({50, 20}, MouseWheel::Up);
  EXPECT_EQ(edit.scrollOffset(), Point(0, overflow - 5));

  edit.setMultiline(false);
  edit.setText(std::string(100, 'x'));
  edit.moveCursorToEnd();
  EXPECT_GT(line.maximum(), 0);
  EXPECT_EQ(edit.scrollOffset().x, line.maximum());
  // In a single line the wheel moves the horizontal bar, and turned down it leads to the start.
  // The bar "line" sets no step, so it moves by the default of 1.
  router.turnWheel({50, 20}, MouseWheel::Down);
  EXPECT_EQ(edit.scrollOffset().x, line.maximum() - 1);
}

}  // namespace
}  // namespace qn
