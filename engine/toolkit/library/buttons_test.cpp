/*
 * Tests small widgets and the effects that run on them over time. Input goes through the
 * InputRouter as real mouse events would, so hit testing and the order of handlers are covered
 * too. Fades and blinks run on the event loop in real time; their checks therefore use
 * inequalities or tolerances, and wait() must turn the loop or nothing would move. The cursor
 * choice and the window are shared with other tests.
 */
#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/calendar_cell.h"
#include "engine/toolkit/library/effects.h"
#include "engine/toolkit/library/image_view.h"
#include "engine/toolkit/toolkit_test.h"

// The small classes: buttons, check boxes, labels, calendar cells, pictures; and what time does to widgets.

namespace qn {
namespace {

using testing::DoubleNear;
using testing::ElementsAre;
using testing::Pointwise;

/// Lets the loop run until so many milliseconds have passed.
void wait(int ms) {
  for (const std::int64_t end = freshMillis() + ms; freshMillis() < end;) EventLoop::the().turn(5);
}

TEST_F(ToolkitTest, ButtonsAndCheckBoxesWidenForATextThatDoesNotFit) {
  // The check box widens without being told to, the button only with grows-with-text.
  for (const char* layout : {"UIButton\n  grows-with-text: true\n", "UICheckBox\n  text-offset: 20 0\n"}) {
    auto widget = load(std::string(layout) + "  size: 60 20\n  anchors.right: parent.right\n  text: Ok\n");
    EXPECT_EQ(widget->width(), 60);
    widget->setText("Einstellungen speichern");
    EXPECT_GT(widget->width(), widget->textSize().width);
    // Anchored at the right, the widget grows to the left.
    EXPECT_EQ(widget->rect().right(), root().width());
    widget->anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
    // With both sides anchored the width is fixed by them: the margin leaves 30 pixels, and the
    // text may not widen it.
    widget->setMargin(&Borders::left, root().width() - 30);
    EXPECT_EQ(widget->width(), 30);
  }
  // One without a width of its own goes on following its column.
  auto column =
      load("UIWidget\n  size: 20 40\n  layout: verticalBox\n  UICheckBox\n    height: 16\n    text: Long enough\n");
  EXPECT_EQ(column->children()[0]->width(), 20);
  column->setWidth(300);
  EXPECT_EQ(column->children()[0]->width(), 300);
}

TEST_F(ToolkitTest, AButtonGivesBackTheCursorThatItShowed) {
  Window& window = Window::the();
  // The window outlives a test, so it is opened only if none has done so before.
  if (!window.isOpen()) {
    ASSERT_TRUE(window.open({800, 600}, true));
    Interface::the().showIn(window);
  }
  auto button = load("UIButton\n  size: 50 20\n");
  auto hover = [](bool on) { InputRouter::the().moveMouse(on ? Point{10, 10} : Point{200, 200}); };
  hover(true);
  EXPECT_FALSE(window.isCursorChanged());  // the player has chosen nothing
  hover(false);
  cursorChoice().animated = true;
  hover(true);
  EXPECT_TRUE(window.isCursorChanged());
  // Replaces the whole choice while the cursor is shown, so animated falls back to its default.
  // Leaving the button must still restore the cursor.
  cursorChoice() = {.native = true};
  hover(false);
  EXPECT_FALSE(window.isCursorChanged());
  cursorChoice() = {.animated = true};
  hover(true);
  // Destroyed under the pointer, the button gets no ordinary leaving move, but still has to give
  // the cursor back.
  button->destroy();
  EXPECT_FALSE(window.isCursorChanged());
  cursorChoice() = {};
}

TEST_F(ToolkitTest, ACheckBoxFlipsAtEveryClickAlsoOnItsText) {
  auto window = load(R"(
UIWindow
  size: 200 100
  UICheckBox
    id: box
    size: 100 20
    text: Sound
    UILabel
      id: label
      size: 100 20
)");
  Widget* box = window->childById("box");
  std::vector<bool> heard;
  connect(nullptr, box->checkChanged, [&](bool on) { heard.push_back(on); });
  click({5, 5});
  // A hand is not always still, and does not mean the window then.
  InputRouter::the().pressMouse({80, 5}, MouseButton::Left);
  InputRouter::the().moveMouse({90, 8});
  InputRouter::the().releaseMouse({90, 8}, MouseButton::Left);
  // Both clicks land on the label that covers the box. The second moves by (10, 3) while pressed
  // and still flips the box instead of dragging the window.
  EXPECT_THAT(heard, ElementsAre(true, false));
  EXPECT_EQ(window->position(), Point(0, 0));
}

TEST_F(ToolkitTest, ACalendarCellHoldsFourEventsAndCutsTheirNames) {
  LayoutLoader::the().importStyle(R"(
CalendarEvent < UIWidget
  height: 10
  UILabel
    id: text
)");
  auto cell = load(R"(
UICalendar
  week-name: Monday
  UILabel
    id: week
  UIWidget
    id: dayAndSeason
    UILabel
      id: day
    UIWidget
      id: season
  UIWidget
    id: content
)");
  EXPECT_EQ(cell->find("week").text(), "Monday");
  EXPECT_FALSE(cell->find("day").isOn());
  auto& calendar = static_cast<CalendarCell&>(*cell);
  calendar.addScheduleEvent({.name = "Ninechars"}, false);
  calendar.addScheduleEvent({.name = "Tenletters", .season = true}, true);
  calendar.addScheduleEvent({.name = "Ninechars", .lastDay = true}, true);
  calendar.addScheduleEvent({.name = "A name of twenty let", .firstDay = true}, true);
  calendar.addScheduleEvent({.name = "fifth"}, true);
  std::vector<std::string> names;
  for (const Ref<Widget>& event : cell->find("content").children()) names.push_back(event->find("text").text());
  // Nine characters stay as they are, while ten already get dots although no letter is lost. The
  // star marks a first or last day. The name of twenty characters keeps twelve after its star, and
  // the fifth event finds no place.
  EXPECT_THAT(names, ElementsAre("Ninechars", "Tenletters...", "* Ninechars...", "* A name of tw..."));
  // One season event is enough; the later ones without the mark do not switch it off.
  EXPECT_TRUE(cell->find("season").isOn());
  calendar.clearEvents();
  EXPECT_FALSE(cell->find("season").isOn());
  EXPECT_EQ(logged, "");
}

TEST_F(ToolkitTest, APictureZoomsAboutThePointerAndStaysInReach) {
  auto widget = load("UIImageView\n  size: 100 50\n");
  auto& view = static_cast<ImageView&>(*widget);
  const std::vector<std::uint8_t> pixels(200 * 100 * 4, 255);
  view.change(&ComputedStyle::image, Image::fromPixels({200, 100}, pixels.data(), "test picture"));
  view.setZoom(view.defaultZoom());
  view.center();
  // The picture is 200 by 100 and the view 100 by 50, so 0.5 fits it exactly and centring needs no
  // offset.
  EXPECT_EQ(view.zoom(), 0.5);
  EXPECT_EQ(view.looks().imageOffset, Point(0, 0));

  const auto before = view.imagePosition(Point{30, 20});
  InputRouter::the().turnWheel({30, 20}, MouseWheel::Up);
  // One turn of the wheel enlarges by a tenth. The point of the picture under the pointer stays
  // there, within a pixel.
  EXPECT_DOUBLE_EQ(view.zoom(), 0.55);
  EXPECT_NEAR(view.imagePosition(Point{30, 20}).x, before.x, 1);
  EXPECT_NEAR(view.imagePosition(Point{30, 20}).y, before.y, 1);
  view.setZoom(1000);
  EXPECT_EQ(view.zoom(), 100);

  view.setZoom(1);
  InputRouter::the().pressMouse({10, 10}, MouseButton::Left);
  InputRouter::the().moveMouse({790, 10});
  InputRouter::the().releaseMouse({790, 10}, MouseButton::Left);
  // The drag of 780 pixels is stopped at half the width of the view, 100 / 2.
  EXPECT_EQ(view.looks().imageOffset.x, 50);  // its left edge in the middle
  // The picture now reaches beyond the view, but what is drawn must be clipped to it.
  for (const Vertex& corner : Interface::the().paint()) EXPECT_LE(corner.x, 100);
}

TEST_F(ToolkitTest, FadesTakeEachOthersPlace) {
  auto widget = load("UIWidget\n");
  auto opacity = [&] { return widget->looks().opacity; };
  widget->change(&ComputedStyle::opacity, 0.5);
  fadeOut(*widget, 100);
  EXPECT_NEAR(opacity(), 0.5, 0.01);
  wait(35);
  // Fading keeps its full speed from a lower start: 0.5 - 35 / 100 is 0.15. Spreading the 0.5 over
  // all 100 ms would still leave 0.325.
  EXPECT_LT(opacity(), 0.3);
  fadeIn(*widget, 100);
  // A fade in begins at 0, not at the opacity that the other fade had reached.
  EXPECT_EQ(opacity(), 0);
  wait(40);
  cancelFade(*widget);
  const double stopped = opacity();
  EXPECT_GT(stopped, 0);
  wait(40);
  EXPECT_EQ(opacity(), stopped);
  fadeOut(*widget, 30);
  widget->destroy();  // harmless
  // Runs past the 30 ms, so a step still pending would come due after the widget is destroyed.
  wait(40);
}

TEST_F(ToolkitTest, AClickEndsABlink) {
  auto widget = load("UIWidget\n  size: 10 10\n");
  startBlink(*widget, 0, 20);
  // Started twice, yet the single click below has to end it all.
  startBlink(*widget, 0, 20);
  int flips = 0;
  for (bool was = false; flips < 3;) {
    EventLoop::the().turn(5);
    // exchange stores the present state and gives the one before, so only changes count. From off,
    // the third change is to on, as checked below.
    if (std::exchange(was, widget->isOn()) != widget->isOn()) ++flips;
  }
  EXPECT_TRUE(widget->isOn());
  click({5, 5});
  // Gives a blink that was still running the time to switch the widget on again.
  wait(50);
  EXPECT_FALSE(widget->isOn());
}

}  // namespace
}  // namespace qn
