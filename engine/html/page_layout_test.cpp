/*
 * Opens small pages from markup, lets them be laid out and compares the places of their elements
 * with numbers worked out by hand. The first test walks a table of static cases; the later ones
 * change a page after its first layout (its width, a text, a height, a state of the mouse, a bound
 * value) and look again, so they also cover what the layout has to forget. Two tests nest elements
 * so deeply that repeated measuring would not end, and one expects the layout to give up with a
 * message. The last ones follow the scroll bars that belong to overflowing content. Expected
 * numbers avoid the size of the font: where text decides, only relations are compared.
 */
#include "engine/graphics/keys.h"
#include "engine/html/html_test.h"
#include "engine/html/scroll_container.h"

namespace qn {
namespace {

// Adds nothing to HtmlTest but the name under which the tests are grouped. place() is inherited
// from there, which matters where a local name hides it.
class PageLayoutTest : public HtmlTest {};

// Margins, worked out for the first case: the content begins at 6, after 1 of border and 5 of
// padding. #a ends at 26, and the larger of the margins 10 and 4 follows, so #b stands at 36, not
// at 40. Its 50% are taken of the 188 that are left inside, which gives 94. In the case of the
// empty block the margins 10, 20, 20 and 5 all meet, and only the 20 counts: 1 + 9 + 20 = 30.
TEST_F(PageLayoutTest, PlacesElementsAsABrowserDoes) {
  // One page with the places expected in it. Cases don't depend on each other, so one can be added
  // or moved anywhere in the table.
  struct Case {
    // Shown with each failure of the case, so it should say which rule is tested.
    const char* what;
    // Sizes given here include padding and border, as the layout counts them: a width of 200px
    // with 5 of padding and 1 of border leaves 188 inside.
    const char* markup;
    // A selector and its rectangle as x, y, width and height. The coordinates are those of the
    // page, also for nested elements: in the case of the cell of two rows, #c is at 50, 8 although
    // its cell begins at 50, 0. Elements that are left out here are not checked.
    std::vector<std::pair<const char*, Rect>> places;
  };
  // How flexible parts come to their numbers. Growing: of 300, the 50 of #a and two gaps of 10 are
  // taken, and 230 are shared 1 to 2 as 77 and 153, rounded so that nothing is lost. Shrinking:
  // 100 + 60 + 20 are 80 too many for 100; the weights are width times factor, 100 and 120, so #a
  // loses 36 and #b 44, which leaves 64 and 16. Table columns: 50 and 25% of 200 leave 100, shared
  // by contents of 30 and 20 as 60 and 40.
  const Case cases[] = {
      {"blocks fill the width, and of two margins the larger one holds",
       R"(<div style="width: 200px; padding: 5px; border: 1px solid red">
            <div id="a" style="height: 20px; margin-bottom: 10px"></div>
            <div id="b" style="height: 30px; margin: 4px; width: 50%"></div></div>)",
       {{"#a", {6, 6, 188, 20}}, {"#b", {10, 36, 94, 30}}}},
      {"a margin of auto puts a block into the middle",
       R"(<div style="width: 200px"><div id="a" style="width: 50px; height: 9px; margin: 0 auto"></div></div>)",
       {{"#a", {75, 0, 50, 9}}}},
      {"what is free goes to those that grow, what is missing comes from those that shrink",
       R"(<div style="display: flex; width: 300px; height: 40px; gap: 10px">
            <div id="a" style="width: 50px"></div><div id="b" style="flex: 1"></div>
            <div id="c" style="flex: 2; height: 10px; align-self: center"></div></div>)",
       {{"#a", {0, 0, 50, 40}}, {"#b", {60, 0, 77, 40}}, {"#c", {147, 15, 153, 10}}}},
      {"a column shares its height, and its scrolling part gives way",
       R"(<div style="display: flex; flex-direction: column; width: 100px; height: 100px">
            <div id="a" style="height: 20px"></div>
            <div id="b" style="flex: 1; overflow: hidden"><div style="height: 500px"></div></div>
            <div id="c" style="height: 30px"></div></div>)",
       {{"#a", {0, 0, 100, 20}}, {"#b", {0, 20, 100, 50}}, {"#c", {0, 70, 100, 30}}}},
      {"a part keeps the width of its content, unless it names a least width",
       R"(<div style="width: 100px"><div style="display: flex">
            <div id="a" style="flex: 1"><div style="width: 80px; height: 5px"></div></div><div id="b" style="flex: 1"></div></div>
            <div style="display: flex"><div id="c" style="flex: 1; min-width: 0"><div style="width: 80px"></div></div>
              <div id="d" style="flex: 1"></div></div></div>)",
       {{"#a", {0, 0, 80, 5}}, {"#b", {80, 0, 20, 5}}, {"#c", {0, 5, 50, 0}}, {"#d", {50, 5, 50, 0}}}},
      {"too wide parts shrink by their widths, and stop at their content",
       R"(<div style="display: flex; width: 100px; height: 9px"><div id="a" style="width: 100px"></div>
            <div id="b" style="width: 60px; flex-shrink: 2"></div><div id="c" style="width: 20px; flex-shrink: 0"></div></div>)",
       {{"#a", {0, 0, 64, 9}}, {"#b", {64, 0, 16, 9}}, {"#c", {80, 0, 20, 9}}}},
      {"a reversed row begins at its end",
       R"(<div style="display: flex; flex-direction: row-reverse; gap: 3px; width: 100px">
            <div id="a" style="width: 20px; height: 9px"></div><div id="b" style="width: 30px; height: 9px"></div></div>)",
       {{"#a", {80, 0, 20, 9}}, {"#b", {47, 0, 30, 9}}}},
      {"the lines of a high row share its height",
       R"(<div style="display: flex; flex-wrap: wrap; width: 100px; height: 100px">
            <div id="a" style="width: 60px; height: 10px"></div><div id="b" style="width: 60px"></div></div>)",
       {{"#a", {0, 0, 60, 10}}, {"#b", {0, 55, 60, 45}}}},
      {"margins reach out of a block, but not out of a flexible row",
       R"(<div style="width: 100px; padding: 1px"><div id="a"><div style="height: 10px; margin: 10px 0"></div></div>
            <div id="b" style="height: 10px; margin: 6px 0"></div>
            <div id="c" style="display: flex"><div style="height: 10px; margin: 10px 0"></div></div></div>)",
       {{"#a", {1, 11, 98, 10}}, {"#b", {1, 31, 98, 10}}, {"#c", {1, 47, 98, 30}}}},
      {"a row that is full continues below",
       R"(<div style="display: flex; flex-wrap: wrap; gap: 5px; width: 100px">
            <div id="a" style="width: 60px; height: 10px"></div><div id="b" style="width: 60px; height: 20px"></div></div>)",
       {{"#a", {0, 0, 60, 10}}, {"#b", {0, 15, 60, 20}}}},
      {"the rest of a row lies between its parts",
       R"(<div style="display: flex; justify-content: space-between; width: 100px">
            <div id="a" style="width: 10px; height: 10px"></div><div id="b" style="width: 10px; height: 10px"></div></div>)",
       {{"#b", {90, 0, 10, 10}}}},
      {"cells of a column are equally wide, and those of a row equally high",
       R"(<table style="width: 206px"><tr><td id="a" style="width: 50px"></td><td id="b" style="height: 30px"></td></tr>
            <tr><td id="c" colspan="2" style="height: 20px"></td></tr></table>)",
       {{"#a", {2, 2, 50, 30}}, {"#b", {54, 2, 150, 30}}, {"#c", {2, 34, 202, 20}}}},
      {"columns get what they ask for, and those without a width share the rest by their content",
       R"(<table style="width: 200px; border-spacing: 0"><tr><td id="a" style="width: 40px; padding: 0"><div style="width: 50px"></div></td>
            <td id="b" style="width: 25%; padding: 0"></td><td id="c" style="padding: 0"><div style="width: 30px"></div></td>
            <td id="d" style="padding: 0"><div style="width: 20px; height: 9px"></div></td></tr></table>)",
       {{"#a", {0, 0, 50, 9}}, {"#b", {50, 0, 50, 9}}, {"#c", {100, 0, 60, 9}}, {"#d", {160, 0, 40, 9}}}},
      {"an absolute element hangs at the edges it names",
       R"(<div style="width: 100px; height: 50px"><div style="height: 10px"></div>
            <div id="a" style="position: absolute; right: 2px; bottom: 3px; width: 10px; height: 10px"></div></div>)",
       {{"#a", {88, 37, 10, 10}}}},
      {"and lies inside the border, in the middle when its margins are automatic",
       R"(<div style="width: 100px; height: 50px; border: 3px solid red">
            <div id="a" style="position: absolute; inset: 0; margin: auto; width: 50px; height: 20px"></div>
            <div id="b" style="position: absolute; inset: 5px 10px"></div></div>)",
       {{"#a", {25, 15, 50, 20}}, {"#b", {13, 8, 74, 34}}}},
      {"it hangs at the nearest positioned element, else at the page",
       R"(<div style="width: 200px; height: 100px; padding: 10px"><div style="position: relative; height: 50px; padding: 5px">
            <div style="width: 20px; height: 20px"><div id="a" style="position: absolute; right: 0; bottom: 0; width: 50%; height: 9px"></div></div></div>
            <div><div id="b" style="position: absolute; right: 0; top: 0; width: 9px; height: 9px"></div>
              <div id="c" style="position: absolute; width: 9px; height: 9px"></div></div></div>)",
       {{"#a", {100, 51, 90, 9}}, {"#b", {191, 0, 9, 9}}, {"#c", {10, 60, 9, 9}}}},
      {"without an inset it follows the alignment of a flexible box",
       R"(<div style="display: flex; justify-content: center; align-items: flex-end; width: 100px; height: 50px">
            <div style="width: 30px; height: 30px"></div><div id="a" style="position: absolute; width: 20px; height: 10px"></div>
            <div id="b" style="position: absolute; left: 1px; align-self: center; width: 20px; height: 10px"></div></div>)",
       {{"#a", {40, 40, 20, 10}}, {"#b", {1, 20, 20, 10}}}},
      {"a column that is full continues beside",
       R"(<div style="display: flex; flex-flow: column wrap; gap: 4px; width: 104px; height: 50px">
            <div id="a" style="width: 30px; height: 20px"></div><div id="b" style="height: 20px"></div>
            <div id="c" style="width: 10px; height: 20px"></div></div>)",
       {{"#a", {0, 0, 30, 20}}, {"#b", {0, 24, 60, 20}}, {"#c", {64, 0, 10, 20}}}},
      {"least and greatest heights may be shares",
       R"(<div style="width: 100px; height: 200px"><div id="a" style="min-height: 25%"></div>
            <div id="b" style="height: 90px; max-height: 10%"></div>
            <div style="display: flex; height: 100px"><div id="c" style="width: 9px; max-height: 30%"></div></div></div>)",
       {{"#a", {0, 0, 100, 50}}, {"#b", {0, 50, 100, 20}}, {"#c", {0, 70, 9, 30}}}},
      {"three thirds fit into a line",
       R"(<div style="display: flex; flex-wrap: wrap; width: 200px"><div style="width: 33.33%; height: 9px"></div>
            <div style="width: 33.33%"></div><div id="a" style="width: 33.33%"></div></div>)",
       {{"#a", {132, 0, 66, 9}}}},
      {"a length alone is where a growing part begins",
       R"(<div style="display: flex; width: 200px; height: 9px"><div id="a" style="flex: 80px"></div>
            <div id="b" style="flex: 1"></div><div id="c" style="flex: 0 0 20px"></div></div>)",
       {{"#a", {0, 0, 130, 9}}, {"#b", {130, 0, 50, 9}}, {"#c", {180, 0, 20, 9}}}},
      {"what is in a cell can stand in its middle, and a cell of two rows makes both higher",
       R"(<table style="width: 200px; border-spacing: 0"><tr><td id="a" rowspan="2" style="width: 50px; padding: 0">
              <div style="height: 50px"></div></td><td id="b" style="padding: 0"><div id="c" style="height: 9px"></div></td></tr>
            <tr><td id="d" style="padding: 0"><div style="height: 9px"></div></td></tr></table>)",
       {{"#a", {0, 0, 50, 50}}, {"#b", {50, 0, 150, 25}}, {"#c", {50, 8, 150, 9}}, {"#d", {50, 25, 150, 25}}}},
      {"words stand at the middle of what is higher than their line",
       R"(<div style="width: 100px"><span id="a" style="display: inline-block; width: 10px; height: 10px"></span>
            <button id="b" style="width: 50px; height: 40px; min-width: 0"></button></div>)",
       {{"#a", {0, 15, 10, 10}}}},
      {"a scroll bar takes its room as long as there is something to scroll",
       R"(<div style="width: 100px"><div style="height: 50px; overflow: auto"><div id="a" style="height: 90px"></div></div>
            <div style="height: 50px; overflow: auto"><div id="b" style="height: 30px"></div></div></div>)",
       {{"#a", {0, 0, 88, 90}}, {"#b", {0, 50, 100, 30}}}},
      {"a rule for a place among others holds for the layout too",
       R"(<style>.r div { width: 20px; height: 9px } .r div:last-child { margin-left: auto }
              .r div:nth-child(even) { width: 25% }</style>
          <div class="r" style="display: flex; width: 200px">word<div></div><div id="a"></div><div id="b"></div></div>)",
       {{"#b", {180, 0, 20, 9}}}},
      {"a share of the container moves an element out of its place",
       R"(<div style="width: 200px; height: 100px"><div id="a" style="position: relative; left: 50%; top: 10%; width: 20px;
            height: 9px"></div></div>)",
       {{"#a", {100, 10, 20, 9}}}},
      {"a least size counts before the rest is shared",
       R"(<div style="display: flex; flex-direction: column; width: 9px; height: 100px">
            <div id="a" style="flex-grow: 1; min-height: 60px"></div><div id="b" style="flex-grow: 1"></div></div>)",
       {{"#a", {0, 0, 9, 60}}, {"#b", {0, 60, 9, 40}}}},
      {"padding and border have room also where the greatest size is less",
       R"(<div style="width: 100px"><div id="a" style="max-width: 5px; max-height: 5px; padding: 4px; border: 1px solid red">
            </div></div>)",
       {{"#a", {0, 0, 10, 10}}}},
      {"lines can follow each other upwards",
       R"(<div style="display: flex; flex-wrap: wrap-reverse; align-items: start; width: 100px; height: 60px">
            <div id="a" style="width: 60px; height: 10px"></div><div id="b" style="width: 60px; height: 10px"></div></div>)",
       {{"#a", {0, 30, 60, 10}}, {"#b", {0, 0, 60, 10}}}},
      {"margins meet through an empty block, but not through one that cuts its content",
       R"(<div style="width: 100px; padding: 1px"><div style="height: 9px; margin-bottom: 10px"></div>
            <div style="margin: 20px 0"></div><div id="a" style="height: 9px; margin-top: 5px"></div>
            <div style="overflow: hidden"><div id="b" style="height: 9px; margin: 3px 0"></div></div></div>)",
       {{"#a", {1, 30, 98, 9}}, {"#b", {1, 42, 98, 9}}}},
      {"cells without a row stand side by side, and share their borders when these collapse",
       R"(<style>.c { display: table-cell; width: 40px; height: 9px; border: 2px solid red }</style>
          <div style="width: 200px"><div class="c" id="a"></div><div class="c" id="b"></div></div>)",
       {{"#a", {0, 0, 40, 9}}, {"#b", {40, 0, 40, 9}}}},
      {"and with collapsed borders they share these",
       R"(<style>td { width: 40px; height: 9px; padding: 0; border: 2px solid red }</style>
          <div><table style="border-collapse: collapse; border: 2px solid red"><tr><td id="a"></td><td id="b"></td></tr>
            </table></div>)",
       {{"#a", {0, 0, 40, 9}}, {"#b", {38, 0, 40, 9}}}},
      {"a cell is at least as high as its content",
       R"(<div style="width: 100px"><table style="border-spacing: 0"><tr><td style="height: 9px; padding: 0"><div id="a"
            style="width: 9px; height: 20px"></div></td></tr></table><div id="b" style="height: 9px"></div></div>)",
       {{"#a", {0, 0, 9, 20}}, {"#b", {0, 20, 100, 9}}}},
      {"texts keep the line breaks that they are to keep, and have the height of their lines",
       R"(<div style="width: 200px; line-height: 20px"><p id="a" style="margin: 0; white-space: pre-line">one
            two</p><p id="b" style="margin: 0">one
            two</p>three<br><br><b>four</b><div id="c" style="height: 9px"></div></div>)",
       {{"#a", {0, 0, 200, 40}}, {"#b", {0, 40, 200, 20}}, {"#c", {0, 120, 200, 9}}}},
      {"a block in a line stands on its lower edge, or on the text in it",
       R"(<div style="width: 200px; line-height: 20px"><span id="a" style="display: inline-block; width: 9px; height: 40px"><div
              style="height: 5px"></div></span><span id="b" style="display: inline-block; width: 9px; height: 10px"></span></div>)",
       {{"#a", {0, 0, 9, 40}}, {"#b", {9, 30, 9, 10}}}},
      {"a bar that is always there takes its room",
       R"(<div style="width: 100px"><div style="height: 50px; overflow: scroll"><div id="a" style="height: 9px"></div></div></div>)",
       {{"#a", {0, 0, 88, 9}}}},
  };
  // All cases run in one test, so a wrong place in one does not keep the next ones from being
  // checked.
  for (const Case& test : cases) {
    // Lasts until the end of this round and adds the description to every failure within it.
    SCOPED_TRACE(test.what);
    const Ref<HtmlPage> page = open(test.markup);
    // Ends the whole test, not just this case, because the lines below dereference the page.
    ASSERT_TRUE(page);
    // The binding is called place as well and hides the inherited function, hence the this->.
    // EXPECT_EQ goes on after a mismatch, so all wrong places of a case are listed at once.
    for (const auto& [selector, place] : test.places) EXPECT_EQ(this->place(*page, selector), place) << selector;
    // Done by hand in every round, so that the page is gone before the next case opens its own.
    page->destroy();
  }
  // Checked once for all cases. The trace of the single case is over by now, so a failure here
  // shows the message but not the description of the case it came from.
  EXPECT_EQ(logged, "");
}

// A lone text has no child whose rectangle could be compared, so the test looks at the alignment
// which the rules of the box turn into.
TEST_F(PageLayoutTest, ATextAloneStandsWhereAChildWould) {
  // In a row, justify-content decides the horizontal side and align-items the vertical one; in a
  // column they change roles. So "justify-content: end; align-items: center" gives bottom and
  // horizontally centred in the third case. Where a row names no justify-content, the text stays
  // left.
  const std::pair<const char*, int> cases[] = {
      {"display: flex; align-items: flex-end", AlignLeft | AlignBottom},
      {"display: flex; justify-content: flex-end; align-items: center", AlignRight | AlignVerticalCenter},
      {"display: flex; flex-direction: column; justify-content: end; align-items: center",
       AlignHorizontalCenter | AlignBottom},
      {"display: table-cell; vertical-align: bottom", AlignLeft | AlignBottom}};
  for (const auto& [rules, align] : cases) {
    // The rules are put in front of "; height", so they must not end with a semicolon themselves.
    // Braces in this markup would be read by fmt::format, so a style block here would need them
    // doubled.
    const Ref<HtmlPage> page =
        open(fmt::format(R"(<div><div id="a" style="{}; height: 50px">text</div></div>)", rules));
    EXPECT_EQ(findFirst(*page->root(), "#a")->looks().textAlign, align) << rules;
  }
}

// Goes from wide to narrow and back, since a height kept from an earlier width would show only on
// the second or third look. #plain is one text, while #mixed is parted by an element of its own.
TEST_F(PageLayoutTest, WrapsTextsAnewWhenTheirRoomChanges) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 400px">
      <p id="plain">A long text that certainly needs more than only one single line once there is little room.</p>
      <p id="mixed">A long text with a <b>heavy</b> word needs more than one single line once there is little room.</p>
      <div id="below" style="height: 10px"></div><button id="button">Upgrade</button></div>)");
  // The heights at 400 serve as the measure for all that follows, so no height of a line has to be
  // known.
  const int plain = place(*page, "#plain").height, mixed = place(*page, "#mixed").height;
  page->root()->setWidth(120);
  // Half as high again at least: if the text were 40 high at first, 60 would be asked for. That
  // leaves room for different fonts but still demands more lines.
  EXPECT_GE(place(*page, "#plain").height, 3 * plain / 2);
  EXPECT_GE(place(*page, "#mixed").height, 3 * mixed / 2);
  // What follows has to move down with the text that grew, not just the text itself.
  EXPECT_GE(place(*page, "#below").y, place(*page, "#mixed").bottom());
  // At the old width the very same heights must return, so nothing measured at 120 may survive.
  page->root()->setWidth(400);
  EXPECT_EQ(place(*page, "#plain").height, plain);
  EXPECT_EQ(place(*page, "#mixed").height, mixed);
  // Taken after the width is back at 400, so that the new text is the only difference between the
  // two looks.
  const int button = place(*page, "#button").width;
  // A new text changes the natural width, which must be measured again although the room around
  // the button stayed the same.
  findFirst(*page->root(), "#button")->setText("Upgrade to 3.0%");
  EXPECT_GT(place(*page, "#button").width, button);
}

// The words of the span have to wrap one by one among those around it, rather than as a box of
// their own.
TEST_F(PageLayoutTest, APhraseFlowsWithTheTextAroundIt) {
  const Ref<HtmlPage> page =
      open(R"(<style>.gold { color: #ffff00 }</style><div style="line-height: 20px; width: 400px">
      <div id="text">Everybody who<span class="gold"> has a house in the town may decorate it</span>, and all others may look.</div>
      </div>)");
  // The words are children of this element, each a widget with its own rectangle and looks. The
  // element itself stays the same while the page changes its width below.
  const Widget& text = *findFirst(*page->root(), "#text");
  // Searches again on each call, so the places are read from the present children after every
  // change of width. The return type is spelled out to give a reference instead of a copy.
  auto word = [&](std::string_view is) -> const Widget& {
    // Compares the whole text of a child, so the word must stand in the markup exactly like this
    // and be a child of its own. The first match counts; the result is dereferenced without a
    // check, so ask only for words that are there.
    return **std::ranges::find(text.children(), is, [](const Ref<Widget>& child) { return child->text(); });
  };
  // The blank stands inside the span, at its beginning, and must still keep the two words apart.
  EXPECT_GT(word("has").rect().x, word("who").rect().right());
  EXPECT_EQ(word("has").looks().color, Color::parse("#ffff00"));
  // No blank stands between the span and the comma, so they touch exactly, although they come from
  // different elements.
  EXPECT_EQ(word("it").rect().right(), word(",").rect().x);
  // Runs through 43 widths from 400 down to 106. Steps of 7 let the lines break at many different
  // words, so that the end of the span also comes near the edge.
  for (int width = 400; width > 100; width -= 7) {
    page->root()->setWidth(width);
    EXPECT_EQ(word("it").rect().y, word(",").rect().y) << width;  // nothing but a blank parts them
  }
  // Still at 106, the last width of the loop. The phrase begins on one line and ends on a lower
  // one, which proves that it was broken inside and that the loop did meet wrapped lines.
  EXPECT_GT(word("it").rect().y, word("has").rect().y);
}

// A picture that is given one side derives the other from its own proportions, here 40 to 20.
TEST_F(PageLayoutTest, PicturesHaveTheirOwnSize) {
  const Ref<HtmlPage> page = open(R"(<style>img { display: block }</style><div style="width: 200px">
      <img id="a"><img id="b" style="height: 30px"><img id="c" style="width: 10px"></div>)");
  // Four bytes for each of 40 by 20 pixels. Only the size matters to this test, so the content may
  // stay zero.
  const std::vector<std::uint8_t> pixels(40 * 20 * 4);
  const Ref<Image> picture = Image::fromPixels({40, 20}, pixels.data(), "test");
  // The markup names no file; the same picture is put into the style of all three elements after
  // the page is open, which must change their sizes.
  for (const Ref<Widget>& shown : page->root()->children()) shown->change(&ComputedStyle::image, picture);
  page->root()->updateLayout();
  EXPECT_EQ(place(*page, "#a"), Rect(0, 0, 40, 20));
  // A height of 30 gives 40 * 30 / 20 = 60 for the width. It begins at 20, below the first
  // picture, because the style makes them blocks.
  EXPECT_EQ(place(*page, "#b"), Rect(0, 20, 60, 30));
  // A width of 10 gives 20 * 10 / 40 = 5 for the height.
  EXPECT_EQ(place(*page, "#c"), Rect(0, 50, 10, 5));
}

TEST_F(PageLayoutTest, AStateCanChangeThePlaceOfAnElement) {
  // The two rules for hover are separate on purpose of the check: size and border come from one,
  // the margin from the other, and both must reach the layout.
  const Ref<HtmlPage> page = open(R"(<style>
        .a { width: 50px; height: 20px; padding: 4px } .a:hover { border: 1px solid red; width: 50% }
        .a:hover { margin-left: auto }</style>
      <div style="display: flex; width: 200px"><div class="a" id="a"><div id="in" style="height: 2px"></div></div></div>)");
  EXPECT_EQ(place(*page, "#a"), Rect(0, 0, 50, 20));
  // The pointer goes to 25, 10. The element then moves to 100 and is no longer below it, but the
  // state holds as there is no further move before the next lines.
  InputRouter::the().moveMouse(findFirst(*page->root(), "#a")->rect().center());
  // 50% of 200 are 100, and the automatic margin takes the other 100 on the left. The height stays
  // 20, since the new border lies within it.
  EXPECT_EQ(place(*page, "#a"), Rect(100, 0, 100, 20));
  // 100 + 1 + 4 = 105 for the left edge, and 100 - 2 * 5 = 90 for the width.
  EXPECT_EQ(place(*page, "#in"), Rect(105, 5, 90, 2));  // inside of padding and border
  // Outside the element, so the state ends; border, width and margin must all go back, for the
  // child as well.
  InputRouter::the().moveMouse({600, 400});
  EXPECT_EQ(place(*page, "#a"), Rect(0, 0, 50, 20));
  EXPECT_EQ(place(*page, "#in"), Rect(4, 4, 42, 2));
}

TEST_F(PageLayoutTest, AWindowIsAsWideAsItsContentAndHearsTheKeys) {
  // Has to be there before the page opens, because the markup binds a width to it.
  controller->set("width", 100);
  const Ref<HtmlPage> page =
      open(R"(<window onescape="self.isClosed = true"><div style="height: 9px" *width="self.width">
      </div><button id="off" style="visibility: hidden" onclick="self.isPressed = true">Off</button></window>)");
  // Whatever the window adds around its content is in this number already, so only the difference
  // is compared: 300 - 100 = 200.
  const int width = page->root()->width();
  controller->set("width", 300);
  // Carries the new value from the controller to the bound width; the window is measured after
  // that.
  BindingWatch::the().update();
  EXPECT_EQ(page->root()->width(), width + 200);
  EventLoop::the().turn();
  key(KeyEscape);
  EXPECT_TRUE(controller->field("isClosed").flag());
  // A hidden button keeps its place, so there is a point to click. The click must not reach it,
  // and the field stays without a value.
  click(findFirst(*page->root(), "#off")->rect().center());
  EXPECT_TRUE(controller->field("isPressed").isNone());
}

TEST_F(PageLayoutTest, StretchedNeighboursFollowTheTallestAlsoWhenItShrinks) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 100px"><div id="row" style="display: flex">
      <div id="a"><div id="high" style="height: 50px; width: 10px"></div></div>
      <div id="b"><div style="height: 5px; width: 10px"></div></div></div></div>)");
  // Its own content is just 5 high; the other 45 come from being stretched to the row.
  EXPECT_EQ(place(*page, "#b").height, 50);
  findFirst(*page->root(), "#high")->setHeight(20);
  // The 50 it was stretched to must not count as its own height now, or the row could grow but
  // never shrink.
  EXPECT_EQ(place(*page, "#b").height, 20);
  EXPECT_EQ(place(*page, "#row").height, 20);
}

// Where each level measures the next one several times, these would never end.
TEST_F(PageLayoutTest, LaysOutEmptyBlocksThatNestDeeply) {
  // Both paragraphs have fixed heights and no margins, so the distance between them comes from the
  // nested blocks alone.
  std::string markup = R"(<div style="width: 300px"><p id="above" style="height: 10px; margin: 0">a</p>)";
  for (int depth = 0; depth < 60; ++depth) markup += R"(<div style="margin: 7px 0">)";
  for (int depth = 0; depth < 60; ++depth) markup += "</div>";
  const Ref<HtmlPage> page = open(markup + R"(<p id="below" style="height: 10px; margin: 0">b</p>)");
  // 10 for the upper paragraph and a single 7: the margins of all 60 empty blocks, upper and lower
  // ones, meet in one. If each level measured the next just twice, that would be 2 to the power of
  // 60 measurements.
  EXPECT_EQ(place(*page, "#below").y - place(*page, "#above").y, 17);
}

TEST_F(PageLayoutTest, LaysOutTablesThatNestDeeply) {
  std::string markup = R"(<div style="width: 300px">)";
  // If each table tripled the work for the one inside it, 20 levels would mean about 3.5 billion
  // measurements. The text in the first cell gives each level a second column to weigh.
  for (int depth = 0; depth < 20; ++depth)
    markup += R"(<table><tr><td style="height: 50px">a</td><td style="vertical-align: middle">)";
  const Ref<HtmlPage> page = open(markup + R"(<div id="inner" style="width: 20px; height: 70px"></div>)");
  // Only the size is compared, since the position depends on the width of the letters in all the
  // cells before it.
  EXPECT_EQ(place(*page, "#inner").size(), (Size{20, 70}));
}

TEST_F(PageLayoutTest, StopsAtColumnsThatNestDeeply) {
  std::string markup;
  // Must be more levels than the layout is willing to follow, or the expected message does not
  // come.
  for (int depth = 0; depth < 90; ++depth)
    markup += R"(<div style="display: flex; flex-direction: column; max-height: 50px; overflow: auto"><p>a</p>)";
  // Announced before the page is opened, as the message may come from any layout after that.
  expectLog("too deep in each other");
  // The rectangle is not used; asking for it is what calls for the layout.
  open(markup)->root()->rect();
}

// No element around #a is positioned, so it hangs at the page and not at its parent, which is only
// 9 wide.
TEST_F(PageLayoutTest, AnAbsoluteElementFollowsWhatItHangsAtAndCanBeClickedThere) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 100px; height: 50px"><div style="width: 9px; height: 9px">
      <div id="a" style="position: absolute; right: 0; width: 50%" onclick="self.isClicked = true">
        <div id="b" style="height: 20px"></div></div></div></div>)");
  // 50% of the page's 100, at its right edge. Without a top or bottom it stays at the height where
  // it would have stood in the flow, here 0.
  EXPECT_EQ(place(*page, "#b"), Rect(50, 0, 50, 20));
  page->root()->setWidth(200);
  EXPECT_EQ(place(*page, "#b"), Rect(100, 0, 100, 20));
  // #a names no height, so it must follow its content although it is out of the flow.
  findFirst(*page->root(), "#b")->setHeight(30);
  EXPECT_EQ(place(*page, "#a"), Rect(100, 0, 100, 30));
  // The point is 150, 15, far outside the parent of 9 by 9, so the search for the clicked element
  // must not stop at the parent's edges.
  click(findFirst(*page->root(), "#a")->rect().center());
  EXPECT_TRUE(controller->field("isClicked").flag());
}

TEST_F(PageLayoutTest, GivesWhatIsTooLongAScrollBar) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 100px; height: 80px; display: flex; flex-direction: column">
      <div id="list" style="overflow: auto; flex: 1"><div id="long" style="height: 200px"></div></div></div>)");
  EventLoop::the().turn();
  auto& list = page->root()->find<ScrollArea>("list");
  // The lines below dereference the bar, so the test ends here when there is none.
  ASSERT_TRUE(list.verticalScrollBar());
  EXPECT_TRUE(list.verticalScrollBar()->isVisible());
  // The range is what does not fit: 200 of content less 80 of view.
  EXPECT_EQ(list.verticalScrollBar()->maximum(), 120);
  EXPECT_EQ(list.verticalScrollBar()->rect().right(), list.rect().right());
  EXPECT_LT(list.verticalScrollBar()->find("sliderButton").height(), 80);
  InputRouter::the().turnWheel(list.rect().center(), MouseWheel::Down);
  // Content moves up when the wheel turns down. How far one turn goes is left open.
  EXPECT_LT(place(*page, "#long").y, 0);
  // 30 fit into 80, so the bar must go, while flex: 1 keeps the list itself as high as before. The
  // list is still scrolled when this happens.
  findFirst(*page->root(), "#long")->setHeight(30);
  EXPECT_EQ(list.rect().height, 80);
  EXPECT_FALSE(list.verticalScrollBar()->isVisible());
}

// The same as for a plain block, but with a panel: it too must be found as a ScrollArea, with a
// bar that moves its content.
TEST_F(PageLayoutTest, ScrollsAFrameThatHasALookOfItsOwn) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 100px">
      <panel id="frame" style="height: 80px; overflow: auto"><div id="long" style="height: 200px"></div></panel></div>)");
  EventLoop::the().turn();
  auto& frame = page->root()->find<ScrollArea>("frame");
  ASSERT_TRUE(frame.verticalScrollBar());
  InputRouter::the().turnWheel(frame.rect().center(), MouseWheel::Down);
  EXPECT_LT(place(*page, "#long").y, 0);
}

TEST_F(PageLayoutTest, LeavesTheScrollBarToTheOwnerOfALongList) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 100px"><div id="list" style="height: 80px; overflow: auto">
      <div id="above"></div><div id="row" style="height: 20px"></div><div id="below"></div></div></div>)");
  auto& list = page->root()->find<ScrollContainer>("list");
  ScrollBar& bar = *list.verticalScrollBar();
  EXPECT_FALSE(bar.isVisible());
  // From here on the range of the bar belongs to the caller, and the layout must not replace it by
  // what it measures.
  list.setMeasured(false);
  bar.setRange(0, 7000);  // whole rows, say
  // The content is now 20 + 6500 high, so a measured range would end at 6440. That differs from
  // 7000, which makes the check of the maximum below meaningful.
  findFirst(*page->root(), "#below")->setHeight(6500);
  // The bar still takes 12 of the 100, so the row is laid out in 88.
  EXPECT_EQ(place(*page, "#row"), Rect(0, 0, 88, 20));
  EXPECT_TRUE(bar.isVisible());
  EXPECT_EQ(bar.maximum(), 7000);
  Point offset;
  // The owner of such a list learns the position from this signal; a value of 140 in the bar has
  // to arrive as a vertical offset of 140.
  connect(nullptr, list.scrolled, [&](Point now) { offset = now; });
  bar.setValue(140);
  EXPECT_EQ(offset, Point(0, 140));
}

}  // namespace
}  // namespace qn
