/*
 * Loads small layouts, moves or presses the mouse through InputRouter or Window, and checks the
 * box that then stands under the root. The fixture starts Tooltips and imports the four styles
 * that the boxes are made with; shown() finds a box by such a style name. The test of the
 * information icon asks the widgets themselves instead, and the last one checks colorMarkup
 * without a fixture.
 */
#include "engine/toolkit/library/tooltips.h"

#include "engine/graphics/window.h"
#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TooltipsTest : public ToolkitTest {
 protected:
  TooltipsTest() {
    // Watching begins with this first use, so it has to come before a test loads a widget and
    // points at it.
    Tooltips::the();
    LayoutLoader::the().importStyle(R"(
ToolTip < UILabel
  text-wrap: true
  text-offset: 7 4
SpecialToolTip < UIWidget
  phantom: true
  padding: 2
  layout:
    type: verticalBox
    fit-children: true
ToolTipHeader < UILabel
  text-wrap: true
ToolTipInfo < UILabel
  text-wrap: true
)");
  }
  /// The box that shows, or none. One that fades out still stands there.
  static Widget* shown(const std::string& style = "ToolTip") {
    // Only direct children of the root are looked at, and one counts only while its "fadeEvent"
    // field holds something. Checks that a box has gone therefore ask isShown() as well.
    for (const Ref<Widget>& child : root().children())
      if (child->styleName() == style && !child->field("fadeEvent").isNone()) return child.get();
    return nullptr;
  }
};

TEST_F(TooltipsTest, ItStandsBesideThePointerAndInsideTheWindow) {
  auto widget = load("UIWidget\n  size: 800 600\n  tooltip: [Ctrl+F]\n");
  InputRouter::the().moveMouse({100, 100});
  Widget* box = shown();
  ASSERT_TRUE(box);
  EXPECT_EQ(box->text(), "[Ctrl+F]");
  EXPECT_EQ(box->position(), Point(111, 111));
  // Near the right edge only x gives way: the right side stops at 793, while y is still 300 + 11 =
  // 311.
  InputRouter::the().moveMouse({795, 300});
  EXPECT_EQ(box->rect().right(), 793);
  EXPECT_EQ(box->position().y, 311);
  InputRouter::the().moveMouse({400, 595});
  EXPECT_EQ(box->rect().bottom(), 593);
  widget->destroy();
  InputRouter::the().moveMouse({10, 10});
  EXPECT_EQ(box->rect().bottom(), 593);  // it follows no more
}

TEST_F(TooltipsTest, OfSeveralThePlainOneShows) {
  auto widget = load("UIWidget\n  size: 50 50\n");
  widget->setSpecialTooltip(toValue(std::vector<TooltipEntry>{{"Head", "Some text"}, {"", "More"}}));
  InputRouter::the().moveMouse({20, 20});
  Widget* panel = shown("SpecialToolTip");
  ASSERT_TRUE(panel);
  // Two entries make three labels, "Head", "Some text" and "More", since the empty header gets
  // none.
  ASSERT_EQ(panel->children().size(), 3u);
  EXPECT_EQ(panel->children()[2]->rect().y, panel->children()[1]->rect().bottom());
  // The 4 is the style's padding of 2, once above and once below.
  EXPECT_EQ(panel->height(), panel->childrenRect().height + 4);
  EXPECT_FALSE(shown());
  InputRouter::the().moveMouse({200, 20});

  widget->setTooltip("plain");
  InputRouter::the().pressMouse({200, 20}, MouseButton::Left);
  InputRouter::the().moveMouse({20, 20});
  InputRouter::the().releaseMouse({20, 20}, MouseButton::Left);
  EXPECT_FALSE(shown());  // it came with a button held
  // Releasing the button over the widget brings nothing; the pointer has to leave and come in
  // again.
  InputRouter::the().moveMouse({200, 20});
  InputRouter::the().moveMouse({20, 20});
  ASSERT_TRUE(shown());
  EXPECT_EQ(shown()->text(), "plain");
}

TEST_F(TooltipsTest, ItShowsThePresentTextUntilAButtonIsPressed) {
  auto widget = load("UIWidget\n  size: 50 50\n  tooltip: 5 pieces\n");
  InputRouter::the().moveMouse({20, 20});
  // The pointer doesn't move between these changes: the box takes the new text at once, and
  // without a plain text the special one steps in.
  widget->setTooltip("100 pieces");
  ASSERT_TRUE(shown());
  EXPECT_EQ(shown()->text(), "100 pieces");
  widget->setTooltip({});
  widget->setSpecialTooltip("none left");
  EXPECT_TRUE(shown("SpecialToolTip"));
  Window::the().mousePressed({20, 20}, MouseButton::Left);
  EXPECT_FALSE(shown("SpecialToolTip") && shown("SpecialToolTip")->isShown());
  widget->setTooltip("sold");  // what the click has changed is told when the pointer comes again
  EXPECT_FALSE(shown() && shown()->isShown());
}

TEST_F(TooltipsTest, ALayoutsOwnHoverHandlerHidesNone) {
  auto widget = load("UIWidget\n  size: 50 50\n  tooltip: Wolf\n  @onHoverChange: self:setText('seen')\n");
  InputRouter::the().moveMouse({20, 20});
  EXPECT_EQ(widget->text(), "seen");
  ASSERT_TRUE(shown());
  EXPECT_EQ(shown()->text(), "Wolf");
}

TEST_F(TooltipsTest, ALineWithoutRoomTellsItsWhole) {
  // Both labels are 60 wide, but only the first text is too long for that. Being phantom does not
  // keep a label from telling its whole text.
  auto row = load(R"(
UIWidget
  size: 200 20
  UITitleLabel
    id: long
    size: 60 20
    text: strong health potion
    phantom: true
  UITitleLabel
    id: short
    size: 60 20
    x: 100
    text: axe
    phantom: true
)");
  InputRouter::the().moveMouse({20, 10});
  ASSERT_TRUE(shown());
  EXPECT_EQ(shown()->text(), "strong health potion");
  InputRouter::the().moveMouse({120, 10});
  // Passes without a box, with one whose "fadeEvent" is empty, or with another text; only "axe",
  // which fits, must not be told.
  EXPECT_FALSE(shown() && !shown()->field("fadeEvent").isNone() && shown()->text() == "axe");
  row->setTooltip("its own");
  InputRouter::the().moveMouse({20, 10});
  EXPECT_EQ(shown()->text(), "its own");
}

TEST_F(TooltipsTest, AnInformationIconTellsForItsParent) {
  auto window = load(R"(
UIWidget
  id: told
  tooltip: about this
  UIWidget
    id: toolTipWidget
)");
  auto silent = load("UIWidget\n  UIWidget\n    id: toolTipWidget\n");
  Widget &icon = window->find("toolTipWidget"), &silentIcon = silent->find("toolTipWidget");
  EXPECT_EQ(icon.call("getTooltip"), Value("about this"));
  // The text has moved from the parent to the icon, so the parent itself answers with none.
  EXPECT_TRUE(window->call("getTooltip").isNone());
  EXPECT_EQ(icon.looks().opacity, 1);
  EXPECT_EQ(silentIcon.looks().opacity, 0.4);
  silent->setTooltip("now");
  EXPECT_EQ(silentIcon.call("getTooltip"), Value("now"));
  EXPECT_EQ(silentIcon.looks().opacity, 1);
  silent->removeTooltip();
  // The parent gave its text away when it was set, so removing the parent's tooltip leaves the
  // icon's alone.
  EXPECT_EQ(silentIcon.call("getTooltip"), Value("now"));
}

TEST(ColorMarkup, GivesPiecesAndTheirColors) {
  // Each expected list alternates a piece and its color. "f80" doubles its digits to "#ff8800",
  // "2b" is dropped for the default white, and an empty piece keeps its color. A tag that is never
  // closed, or that names a color by a word, stays in the text as written.
  const std::pair<const char*, List> cases[] = {
      {"", {}},
      {"plain", {"plain", "white"}},
      {"[color=#ff0000]red[/color]", {"red", "#ff0000"}},
      {"a [color=ff0000]b[/color] c", {"a ", "white", "b", "#ff0000", " c", "white"}},
      {"[color=f80]x[/color][color=2b]y[/color][color=00ff00][/color]", {"x", "#ff8800", "y", "white", "", "#00ff00"}},
      {"a [color=ff0000]open", {"a [color=ff0000]open", "white"}},
      {"[color=blue]x[/color]", {"[color=blue]x[/color]", "white"}},
  };
  for (const auto& [text, pieces] : cases) EXPECT_EQ(Value(colorMarkup(text, "white")), Value(pieces)) << text;
}

}  // namespace
}  // namespace qn
