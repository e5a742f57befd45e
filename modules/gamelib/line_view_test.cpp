/*
 * Plays presses, drags and wheel turns against a view four rows high, runs Lua on its lines, and
 * checks which line was hit, what is selected and what stayed in place. Lines carry running
 * numbers in their text, so a click or a selection tells by its text which line it reached. The
 * last test leaves the view out and checks withKeywords by itself.
 */
#include "modules/gamelib/line_view.h"

#include "engine/toolkit/input_router.h"
#include "modules/module_test.h"

namespace qn::gamelib {
namespace {

using enum MouseButton;

/// Four rows, of which each line takes one, and a player who speaks without end.
struct LineViewTest : ModuleTest {
  LineViewTest() {
    load({});
    view->setId("talk");
    view->setParent(&root());
    view->setRect({100, 100, 400, 4 * rowHeight()});
    view->setLines(make<ChatLines>());
    connect(owner.get(), view->keywordClicked, [this](const std::string& word) { answer = word; });
    connect(owner.get(), view->menuRequested,
            [this](ChatLine* line, Point) { answer = line ? line->shown.text : "none"; });
  }
  int rowHeight() const { return view->looks().usedFont()->lineHeight(); }
  /// "w1 said", "w2 said" and so on, with the first word to click on.
  void add(int count) {
    while (count--) {
      const Ref<ChatLine> line = make<ChatLine>();
      // Doubled braces are how fmt writes a single one, so the first line is made from {w1} said
      // and shows w1 said. The count runs on when a test sets new lines.
      line->shown = withKeywords(fmt::format("{{w{}}} said", ++added), false);
      view->lines().add(line, 20);
    }
  }
  /// In the first word of a line, 1 being the newest.
  Point wordOf(std::size_t fromEnd) const { return view->pointOf(view->lines().size() - fromEnd, 0) + Point{4, 0}; }
  bool isAtEnd() const { return wordOf(1).y > view->rect().bottom() - rowHeight(); }
  void drag(Point from, Point to) {
    router.pressMouse(from, Left);
    router.moveMouse(to);
    router.releaseMouse(to, Left);
    pass(1);
  }

  const Ref<LineView> view = make<LineView>();
  InputRouter& router = InputRouter::the();
  int added = 0;
  std::string answer;
};

TEST_F(LineViewTest, ThePressedLineStaysUntilHeLetsGo) {
  for (const int before : {2, 10, 30}) {  // they leave room; they fill it; the oldest go
    for (const MouseButton button : {Left, Right}) {
      view->setLines(make<ChatLines>());
      add(before);
      pass(1000);
      const Point at = wordOf(2);
      // Taken before more lines come, as add raises the count: after the first two lines the
      // second newest is w1, and it has to stay the answer when w3 and w4 arrive during the press.
      const std::string aimed = fmt::format("w{}{}", added - 1, button == Left ? "" : " said");
      router.pressMouse(at, button);
      add(2);
      pass(500);
      router.releaseMouse(at, button);
      EXPECT_EQ(std::exchange(answer, {}), aimed) << before;
      pass(1);
      EXPECT_TRUE(isAtEnd()) << before;
    }
  }
}

TEST_F(LineViewTest, HeSelectsUpToThePointerWhileLinesCome) {
  add(10);
  pass(1000);
  const Point from = view->pointOf(7, 0), to = view->pointOf(8, 3);
  router.pressMouse(from, Left);
  add(1);
  router.moveMouse(to);
  EXPECT_EQ(view->selectedText(), "w8 said\nw9 ");
  router.releaseMouse(to, Left);
}

TEST_F(LineViewTest, AChangedLineLeavesWhatHeReadsAndHasSelectedInOthers) {
  add(15);
  router.turnWheel(wordOf(1), MouseWheel::Up);
  const Point from = view->pointOf(9, 0);
  drag(from, view->pointOf(10, 3));
  const std::string selected = view->selectedText();
  EXPECT_EQ(selected, "w10 said\nw11");
  // Lua counts from 1: the first change recolors w11, which is partly selected, the second
  // rewrites the newest line, and the third lengthens one far above, which must not push w10 from
  // its point on the screen.
  for (const char* change :
       {"[11]:setColor('red')", "[15]:setColoredText({'gold', 'green'})", "[3]:setText(('a long line '):rep(20))"}) {
    runScript(std::string("rootWidget.talk:getLines()") + change);
    EXPECT_EQ(view->selectedText(), selected) << change;
    EXPECT_EQ(view->pointOf(9, 0), from) << change;
  }
  // An emptied w11 has no character left for the selection to end on, and the whole selection
  // goes, w10 included.
  runScript("rootWidget.talk:getLines()[11]:setText('')");
  EXPECT_EQ(view->selectedText(), "");
}

TEST_F(LineViewTest, AnotherFontMeasuresAllLines) {
  add(10);
  const int before = rowHeight();
  runScript("rootWidget.talk:setFont('large')");
  EXPECT_GT(rowHeight(), before);
  EXPECT_EQ(wordOf(1).y - wordOf(2).y, rowHeight());
  EXPECT_TRUE(isAtEnd());
}

TEST(NpcKeywordsTest, OnlyBracesMarkWords) {
  const std::pair<const char*, const char*> cases[] = {{"Say {trade} or {bye}.", "Say trade or bye.|trade|bye"},
                                                       {"{sail, #ff0000}", "sail|sail"},
                                                       {"{,far away,x}", "far away|far away"},
                                                       {"half {open", "half {open"},
                                                       {"[text-event]x[/text-event]", "[text-event]x[/text-event]"}};
  for (const auto& [said, expected] : cases) {
    const ColoredText line = withKeywords(said, false);
    std::string shown = line.text;
    // An event's position counts in the text without braces: in "Say trade or bye." trade starts
    // at 4 and bye at 13.
    for (const auto& [first, length] : line.events) shown += "|" + line.text.substr(first, length);
    EXPECT_EQ(shown, expected);
  }
}

}  // namespace
}  // namespace qn::gamelib
