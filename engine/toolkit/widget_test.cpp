/*
 * Loads widget trees from layout text, changes them through the widgets' own methods and compares
 * rects, looks, signals and log with what is due. Rects are largely read straight after a change,
 * with no paint between, so the reading itself has to bring the layout up to date. Tests that
 * provoke messages announce them with expectLog() first and search the log afterwards; several
 * others demand that it stays empty. Listening lambdas have no receiver and write into locals of
 * their test.
 */
#include <random>

#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;

// Anchors to the parent meet its inside, the rect less its padding: here x from 110 to 390 and y
// from 70 to 240. The bar thus begins at 110 + 5 and, 30 high, at y 210. The list ends 4 above
// that, so its height is 206 - 70 = 136.
TEST_F(ToolkitTest, AnchorsPlaceWidgetsWheneverTheyAreAskedFor) {
  auto window = load(R"(
UIWidget
  position: 100 50
  size: 300 200
  padding: 20 10 10 10
  UIWidget
    id: bar
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.bottom: parent.bottom
    height: 30
    margin-left: 5
  UIWidget
    id: list
    anchors.top: parent.top
    anchors.left: bar.left
    anchors.right: parent.right
    anchors.bottom: bar.top
    margin-bottom: 4
  UIWidget
    id: middle
    size: 20 10
    anchors.centerIn: list
  UIWidget
    id: field
    anchors.left: parent.left
    anchors.right: button.left
    anchors.bottom: parent.bottom
    height: 20
  UIWidget
    id: button
    anchors.right: parent.right
    anchors.top: field.top
    size: 40 10
)");
  ASSERT_TRUE(window);
  EXPECT_EQ(window->find("bar").rect(), Rect(115, 210, 275, 30));
  EXPECT_EQ(window->find("list").rect(), Rect(115, 70, 275, 136));
  // Centring rounds down: (275 - 20) / 2 gives 127, so x is 115 + 127.
  EXPECT_EQ(window->find("middle").rect(), Rect(242, 133, 20, 10));
  // Field and button depend on each other, but on different axes: the field takes its right edge
  // from the button, the button its top from the field. Placing one widget completely before the
  // other could not work.
  EXPECT_EQ(window->find("field").rect(), Rect(110, 220, 240, 20));
  EXPECT_EQ(window->find("button").rect(), Rect(350, 220, 40, 10));

  // A hidden window is still laid out. At 400 by 100 its inside runs from 110 to 490 and from 70
  // to 140, so the bar is 375 wide and begins at 140 - 30.
  window->hide();
  window->setSize({400, 100});
  EXPECT_EQ(window->find("bar").rect(), Rect(115, 110, 375, 30));
  window->setPosition({0, 0});
  EXPECT_EQ(window->find("bar").position(), Point(15, 60));
  // Without anchors the bar keeps the last rect they gave it.
  window->find("bar").removeAnchors();
  EXPECT_EQ(window->find("bar").rect(), Rect(15, 60, 375, 30));
  EXPECT_EQ(logged, "");
}

// The height is the padding, the children with their margins, and the spacing between neighbours.
// Widget a names no width and fills 100 - 2 - 2, while b keeps its own 40. Even c, which is 0
// high, costs a spacing.
TEST_F(ToolkitTest, BoxesStackWhatIsShown) {
  auto list = load(R"(
UIWidget
  width: 100
  padding: 2
  layout:
    type: verticalBox
    spacing: 3
    fit-children: true
  UIWidget
    id: a
    height: 10
  UIWidget
    id: b
    size: 40 20
    margin-top: 5
  UIWidget
    id: c
    height: 0
)");
  ASSERT_TRUE(list);
  EXPECT_EQ(list->height(), 2 + 10 + 3 + 5 + 20 + 3 + 0 + 2);
  EXPECT_EQ(list->find("a").rect(), Rect(2, 2, 96, 10));
  EXPECT_EQ(list->find("b").rect(), Rect(2, 20, 40, 20));
  // A hidden child takes its height, its margin and one spacing with it: 45 - 20 - 5 - 3 = 17.
  list->find("b").hide();
  EXPECT_EQ(list->height(), 2 + 10 + 3 + 0 + 2);
  list->find("c").setHeight(50);
  EXPECT_EQ(list->height(), 2 + 10 + 3 + 50 + 2);
  list->destroyChildren();
  for (int i = 0; i < 5; ++i) Widget::create("UIWidget", list.get());
  // Three cells of 30 with gaps of 2 need 94 of the 96 inside, so five children make two rows.
  // Index 4 is the second cell of the second row, 32 and 22 from the padding.
  list->setLayout(std::make_shared<BoxLayout>(
      BoxLayout{.kind = BoxLayout::Kind::Grid, .spacing = 2, .fitChildren = true, .cellSize = {30, 20}}));
  EXPECT_EQ(list->height(), 2 + 20 + 2 + 20 + 2);
  EXPECT_EQ(list->children()[4]->rect(), Rect(2 + 32, 2 + 22, 30, 20));
}

// A card stacks two widgets without spacing, so the second must begin exactly as far below the
// first as the first is high, whichever layout holds the card.
TEST_F(ToolkitTest, EveryCellIsArrangedAnewWhenItsContentChanges) {
  for (const char* layout : {"    type: grid\n    cell-size: 120 60\n", "    type: verticalBox\n    align-end: true\n"}) {
    auto cells = load("UIWidget\n  size: 400 200\n  layout:\n" + std::string(layout));
    const auto add = [&] {
      return load("UIWidget\n  layout:\n    type: verticalBox\n    fit-children: true\n"
                  "  UIWidget\n    height: 10\n  UIWidget\n    height: 10\n", cells.get());
    };
    const Ref<Widget> cards[] = {add(), add()};
    // Painting first settles the arrangement, so that only the later change of height can cause a
    // new one.
    Interface::the().paint();
    for (const Ref<Widget>& card : {cards[1], cards[0]}) {
      card->children()[0]->setHeight(30);
      Interface::the().paint();
      EXPECT_EQ(card->children()[1]->rect().y - card->children()[0]->rect().y, 30) << layout;
    }
  }
}

// Compares two ways to the same arrangement after random changes: what reading the rects brings
// about, and what updateLayout() makes. The fixed seed lets a failing step come back on the next
// run.
TEST_F(ToolkitTest, PlacingWhatChangedGivesTheWholeArrangement) {
  auto list = load("UIWidget\n  width: 50\n  layout:\n    type: verticalBox\n    spacing: 1\n    fit-children: true\n");
  std::mt19937 random(5);
  // Gives 0 to count - 1. A count of 0 is raised to 1, as a remainder by zero is undefined, and
  // gives 0.
  auto upTo = [&](std::size_t count) { return static_cast<int>(random() % std::max<std::size_t>(count, 1)); };
  auto rects = [&] {
    std::string all = list->rect().text();
    for (const Ref<Widget>& row : list->children())
      if (row->isShown()) all += ", " + row->rect().text();
    return all;
  };
  for (int step = 0; step < 2000; ++step) {
    const auto& rows = list->children();
    const Ref<Widget> row = rows.empty() ? nullptr : rows[static_cast<std::size_t>(upTo(rows.size()))];
    // An empty list can only get a new row, since the cases from 2 on use the row. Otherwise two
    // outcomes of eight create and one destroys, so the list tends to grow.
    const int what = row ? upTo(8) : 0;
    if (what < 2) Widget::create("UIWidget", list.get())->setHeight(upTo(20));
    if (what == 2) row->setHeight(upTo(20));
    if (what == 3) row->setMargin({upTo(5), 0, upTo(5), upTo(5)});
    if (what == 4) row->setVisible(!row->isShown());
    if (what == 5) list->moveChild(row.get(), static_cast<std::size_t>(upTo(rows.size())));
    if (what == 6) row->destroy();
    if (what == 7) list->setPadding({upTo(9), 0, 0, upTo(9)});
    // About half the steps go on uncompared, so that several changes pile up and are placed
    // together.
    if (upTo(2)) continue;
    // This must be read before updateLayout(), or both strings would show the arrangement that
    // call has made.
    const std::string changed = rects();
    list->updateLayout();
    ASSERT_EQ(changed, rects()) << "step " << step;
  }
}

TEST_F(ToolkitTest, ALabelFollowsItsTextAtItsWidth) {
  auto panel = load(R"(
UIWidget
  size: 300 200
  layout: verticalBox
  UIWidget
    id: wrapped
    text-wrap: true
    auto-fit: height
    text: many words that need more than a single line when there is little room
  UIWidget
    id: below
    height: 10
)");
  Widget &wrapped = panel->find("wrapped"), &below = panel->find("below");
  const int line = wrapped.looks().usedFont()->lineHeight();
  const int wide = wrapped.height();
  panel->setWidth(100);
  EXPECT_GT(wrapped.height(), wide);
  EXPECT_EQ(below.position().y, wrapped.height());
  // A height set by code holds, even 0, until the text changes; then auto-fit works it out anew,
  // here for a single line.
  wrapped.setHeight(0);
  EXPECT_EQ(below.position().y, 0);
  wrapped.setText("one line");
  EXPECT_EQ(below.position().y, line);

  // With Size the width follows the text too, so the widget gives up the 100 it had from the box.
  wrapped.change(&ComputedStyle::autoFit, AutoFit::Size);
  EXPECT_EQ(wrapped.size(), wrapped.textSize());
  EXPECT_LT(wrapped.width(), 100);
}

// Height and margin are set one after the other but told as one change, from 0 0 0 0 to 0 5 50 10.
// The handler then asks for 20 and 30; at 30 the minimum changes nothing more, and the list ends
// at 5 + 30.
TEST_F(ToolkitTest, GeometryIsToldOnceAndSettles) {
  expectLog("never settles");
  std::vector<std::string> told;
  auto list = load("UIWidget\n  width: 50\n  layout:\n    type: verticalBox\n    fit-children: true\n");
  auto row = Widget::create("UIWidget", list.get());
  connect(nullptr, row->geometryChanged, [&](const Rect& now, const Rect& before) {
    told.push_back(before.text() + " -> " + now.text());
    row->setHeight(std::min(now.height + 10, 30));  // asks for more until it is content
    // Asks for the layout from within its own news, which must neither repeat a message nor change
    // their order.
    list->height();
  });
  row->setHeight(10);
  row->setMargin({5, 0, 0, 0});
  EXPECT_EQ(list->height(), 35);
  EXPECT_THAT(told, ElementsAre("0 0 0 0 -> 0 5 50 10", "0 5 50 10 -> 0 5 50 20", "0 5 50 20 -> 0 5 50 30"));
  connect(nullptr, list->geometryChanged, [&](const Rect& now, const Rect&) {
    // Each message causes the next change, so only the toolkit can end this, and it has to log
    // that it did.
    list->setWidth(now.width + 1);
    list->height();
  });
  list->setWidth(60);  // never content: it ends all the same
  EXPECT_THAT(logged, testing::HasSubstr("never settles"));
}

class ClumsyWidget : public Widget {
  void onGeometryChange(const Rect&, const Rect&) override { throw std::runtime_error("clumsy"); }
};

TEST_F(ToolkitTest, AWidgetThatFailsKeepsNoNewsFromTheOthers) {
  expectLog("clumsy");
  auto list = load("UIWidget\n  layout: verticalBox\n");
  list->addChild(make<ClumsyWidget>());
  auto other = Widget::create("UIWidget", list.get());
  int told = 0;
  connect(nullptr, other->geometryChanged, [&] { ++told; });
  for (int width = 1; width <= 20; ++width) {
    list->setWidth(width);
    EXPECT_EQ(other->width(), width);
  }
  // One message for each of the 20 widths: the exception of the neighbour neither swallows one nor
  // doubles it.
  EXPECT_EQ(told, 20);
  EXPECT_THAT(logged, testing::HasSubstr("clumsy"));
}

TEST_F(ToolkitTest, StylesGiveLooksToStatesAndCodeOverrulesThem) {
  LayoutLoader::the().importStyle(R"(
shine: #112233
Plate < UIWidget
  size: 50 20
  color: red
  plate-weight: 12
  $hover !disabled:
    color: var(shine)
  $on:
    opacity: 0.5
    height: 40
HeavyPlate < Plate
  text: heavy
  plate-weight: 30
  $hover:
    background-color: white
)");
  auto plate = Widget::create("HeavyPlate", &root());
  ASSERT_TRUE(plate);
  EXPECT_EQ(plate->text(), "heavy");
  // The derived style overrules single lines, so the weight is 30 and not 12, while size and
  // colour still come from Plate.
  EXPECT_EQ(plate->field("plateWeight"), Value(30));
  EXPECT_EQ(plate->looks().color, Color::parse("red"));
  InputRouter::the().moveMouse({10, 10});
  EXPECT_TRUE(plate->isHovered());
  EXPECT_EQ(plate->looks().color, Color::parse("#112233"));
  EXPECT_EQ(plate->looks().background, Color());
  // The mouse is still over the plate, but the block with the colour also demands that it is not
  // disabled, so red returns.
  plate->setEnabled(false);
  EXPECT_EQ(plate->looks().color, Color::parse("red"));

  plate->setOn(true);
  EXPECT_EQ(plate->height(), 40);
  EXPECT_EQ(plate->looks().opacity, 0.5);
  // Set while the state is on, the opacity still belongs to the code: leaving the state takes the
  // height back to 20 but keeps the 0.9.
  plate->change(&ComputedStyle::opacity, 0.9);
  plate->setOn(false);
  EXPECT_EQ(plate->height(), 20);
  EXPECT_EQ(plate->looks().opacity, 0.9);
  EXPECT_EQ(logged, "");
}

TEST_F(ToolkitTest, AfterAStateAWidgetHasItsOwnLinesAgain) {
  LayoutLoader::the().importStyle(R"(
Lamp < UITextEdit
  size: 60 20
  text: rest
  color: red
  $on:
    height: 30
    text: on
    max-length: 5
  $hover:
    color: white
)");
  // Each case is a layout and the text, height and longest input due after the state. The third
  // gives its height through size and its text as an expression, so 25 and 2 must return although
  // the state wrote to height and text. With no max-length line outside the state, 0 returns.
  const std::tuple<const char*, const char*, int, int> cases[] = {
      {"Lamp\n", "rest", 20, 0},
      {"Lamp\n  height: 25\n  text: mine\n  max-length: 9\n", "mine", 25, 9},
      {"Lamp\n  size: 60 25\n  !text: 1 + 1\n", "2", 25, 0}};
  for (const auto& [layout, text, height, longest] : cases) {
    auto lamp = load(layout);
    lamp->setOn(true);
    EXPECT_EQ(lamp->text(), "on");
    EXPECT_EQ(lamp->height(), 30);
    EXPECT_EQ(lamp->get("maxLength"), Value(5));
    lamp->setOn(false);
    EXPECT_EQ(lamp->text(), text);
    EXPECT_EQ(lamp->height(), height);
    EXPECT_EQ(lamp->get("maxLength"), Value(longest));
    lamp->destroy();
  }

  auto lamp = load("Lamp\n");
  InputRouter::the().moveMouse({10, 10});
  // The code sets the very colour that hovering shows already. It has to count as the code's own
  // all the same, or the lamp would turn red when the mouse leaves.
  lamp->change(&ComputedStyle::color, Color::parse("white"));
  InputRouter::the().moveMouse({200, 200});
  EXPECT_EQ(lamp->looks().color, Color::parse("white"));
}

TEST_F(ToolkitTest, AttributesMergeAndChangesAreTold) {
  auto label = load("UIWidget\n  hidden: true\n  $checked:\n    color: red\n");
  EXPECT_FALSE(label->isShown());
  EXPECT_TRUE(label->isCheckable());
  EXPECT_FALSE(load("UIWidget\n")->isCheckable());

  std::string told;
  connect(nullptr, label->idChanged,
          [&](const std::string& now, const std::string& before) { told += before + ">" + now + " "; });
  connect(nullptr, label->enabledChanged, [&](bool on) { told += on ? "on " : "off "; });
  connect(nullptr, label->styleApplied, [&](const std::string&, const Record& attributes) {
    for (const auto& [name, value] : attributes) told += name + "=" + value.asText() + " ";
  });
  // The text 12 becomes a number under the name rowColor. The $on block is merged as a state and
  // is not among the attributes told.
  label->applyAttributes({{"id", "a"}, {"row-color", "12"}, {"disabled", true}, {"$on", Record{{"color", "blue"}}}});
  // Both values are in place already, so no signal may follow and told keeps one entry for each.
  label->setId("a");
  label->setEnabled(false);
  EXPECT_EQ(told, ">a off id=a row-color=12 disabled=true ");
  EXPECT_EQ(label->field("rowColor"), Value(12));
  // Attributes take effect in order and are not rolled back: the id is b although the width after
  // it throws.
  EXPECT_THROW(label->applyAttributes({{"id", "b"}, {"width", "wide"}}), std::exception);
  EXPECT_EQ(label->id(), "b");
}

TEST_F(ToolkitTest, ABadLineIsReportedAndTheRestWorks) {
  expectLog("test.qnui:");
  auto widget = load(R"(
UIWidget
  id: window
  width: wide
  anchors.top: parent.left
  text-align: upside
  rect-of: 1 2
  $sleeping:
    color: red
  Nothing
    id: lost
  @onClick: if
  UIWidget
    id: child
    !text: 1 + nil
    image-source: /no/picture
    $on:
      font: nobody
      opacity: half
      color: red
    heigth: 40
    color: reed
  UIWidget
    anchors.left: chidl.right
)");
  ASSERT_TRUE(widget);
  EXPECT_EQ(widget->id(), "window");
  EXPECT_TRUE(widget->childById("child"));
  EXPECT_FALSE(widget->childById("lost"));
  // The bad font and opacity do not keep the colour after them in the same block from working.
  widget->find("child").setOn(true);
  EXPECT_EQ(widget->find("child").looks().color, Color::parse("red"));
  for (const char* line :
       {"test.qnui:4:", "test.qnui:5:", "test.qnui:6:", "test.qnui:8:", "test.qnui:10:", "test.qnui:12:",
        "test.qnui:13:", "test.qnui:16: no picture /no/picture", "test.qnui:18: no font \"nobody\"", "test.qnui:19: ",
        "test.qnui:21: there is no \"heigth\"; \"height\" is meant?", "test.qnui:22: there is no colour \"reed\"",
        "test.qnui:23: it is anchored to \"chidl\""})
    EXPECT_THAT(logged, testing::HasSubstr(line));
  // Within a tree an unknown style costs only its own branch; at the root nothing is left to
  // return.
  EXPECT_FALSE(load("Nothing\n"));
  EXPECT_THAT(Widget::failure(), testing::HasSubstr("there is no style \"Nothing\""));
}

// The phantom label lets the mouse through to the button. The press goes on to the window, as the
// button has no handler for it, while the click ends at the button.
TEST_F(ToolkitTest, ClicksReachTheInnermostWidgetAndItsHandlerMayDestroyIt) {
  auto window = load(R"(
UIWidget
  size: 200 200
  UIWidget
    id: button
    size: 50 20
    UIWidget
      id: label
      size: 50 20
      phantom: true
)");
  Widget& button = window->find("button");
  std::vector<std::string> heard;
  connect(nullptr, window->mousePressed, [&](Point, MouseButton) {
    heard.push_back("press window");
    return true;
  });
  connect(nullptr, window->clicked, [&] { heard.push_back("click window"); });
  connect(nullptr, button.clicked, [&] {
    heard.push_back("click button");
    window->destroy();
  });
  connect(nullptr, window->destroyed, [&] { heard.push_back("destroyed"); });
  click({10, 10});
  // The window is gone by now, so this click must add nothing to heard.
  click({10, 10});
  EXPECT_THAT(heard, ElementsAre("press window", "click button", "destroyed"));
  EXPECT_TRUE(window->isDestroyed());
  EXPECT_TRUE(root().children().empty());
  // The widget is still created, but a destroyed parent takes no children.
  EXPECT_FALSE(Widget::create("UIWidget", window.get())->parent());  // too late
}

TEST_F(ToolkitTest, LayoutsCarryCodeForEvents) {
  auto button = load(R"(
UIWidget
  size: 50 20
  !text: 'a' .. 1
  @onClick: |
    self.text = self.text .. "!"
    count = (count or 0) + 1
  @onTextChange: seen = value
)");
  click({5, 5});
  // The expression gives a1 on loading and the click adds the mark. The empty log shows that the
  // other code, counting up from nil included, ran without an error.
  EXPECT_EQ(button->text(), "a1!");
  EXPECT_EQ(logged, "");
}

}  // namespace
}  // namespace qn
