/*
 * The tests drive a text edit as a player would, with simulated keys, mouse, wheel and clipboard,
 * and then read back its text, selection, cursor and scroll offset. Most start from a fixture
 * whose edit already has the focus, so typed keys reach it at once. Two use the plain toolkit
 * fixture, for a loaded widget and for the parsing of coloured text. Steps within a test build on
 * each other: an expected value often depends on the text and cursor that earlier lines left.
 */
#include "engine/toolkit/text_edit.h"

#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;

class TextEditTest : public ToolkitTest {
 protected:
  // The edit starts empty, on one line and focused; a test that needs several lines must turn them
  // on itself.
  TextEditTest() {
    edit = Widget::create<TextEdit>("UITextEdit", &root());
    edit->setSize({100, 20});
    edit->focus();
  }
  Ref<TextEdit> edit;
};

TEST_F(TextEditTest, TakesWhatIsTyped) {
  type("abd");
  // The cursor stands before "d", so "c" goes between. In "abcd" it is then at 3: Backspace takes
  // "c" before it and Delete takes "d" behind it.
  key(KeyLeft);
  type("c");
  EXPECT_EQ(edit->text(), "abcd");
  key(KeyBackspace);
  key(KeyDelete);
  EXPECT_EQ(edit->text(), "ab");
  key(KeyLeft, ShiftModifier);
  EXPECT_EQ(edit->selectedText(), "b");
  type("xy");
  EXPECT_EQ(edit->text(), "axy");
  key('A', PrimaryModifier | CtrlModifier);
  type("z");
  EXPECT_EQ(edit->text(), "z");

  // The "z" already there stays, though it is not an accepted character, and counts towards the
  // four. Of the new text "a" and the line break are left out, and 1, 2 and 3 fill the rest.
  edit->setMaximumLength(4);
  edit->setAcceptedCharacters("0123456789");
  edit->type("1a2\n3456");
  EXPECT_EQ(edit->text(), "z123");
  edit->setEditable(false);
  type("9");
  key(KeyBackspace);
  EXPECT_EQ(edit->text(), "z123");
}

TEST_F(TextEditTest, TheMouseSelects) {
  edit->setText("one two three");
  // One pixel right of the character's left edge and 8 down, so that the point falls on that
  // character and not on the border with the one before.
  auto at = [&](std::size_t position) {
    return edit->paddingRect().position() + edit->textLayout().pointOf(position) + Point{1, 8};
  };
  InputRouter::the().pressMouse(at(8), MouseButton::Left);
  InputRouter::the().moveMouse(at(4));
  InputRouter::the().releaseMouse(at(4), MouseButton::Left);
  EXPECT_EQ(edit->selectedText(), "two ");
  EXPECT_EQ(edit->cursorPosition(), 4u);
  // After the release a move must no longer drag the selection.
  InputRouter::the().moveMouse(at(0));
  EXPECT_EQ(edit->selectedText(), "two ");
}

TEST_F(TextEditTest, ADoubleClickTakesAWordAndShiftExtends) {
  edit->setText("one two three");
  auto at = [&](std::size_t position) {
    return edit->paddingRect().position() + edit->textLayout().pointOf(position) + Point{1, 8};
  };
  click(at(5));
  click(at(5));
  EXPECT_EQ(edit->selectedText(), "two");
  // With a selection, Left goes to its start, here 4, instead of one step back from the cursor;
  // Right below goes to its end, 8.
  key(KeyLeft);
  EXPECT_EQ(edit->cursorPosition(), 4u);
  EXPECT_FALSE(edit->hasSelection());

  // Both clicks extend from the same fixed end, 4: the first selects 1 to 4, the second 4 to 8.
  // The fixed end must not move with the first click.
  Window::the().simulateKey(KeyShift, 0, true);
  click(at(1));
  EXPECT_EQ(edit->selectedText(), "ne ");
  click(at(8));
  Window::the().simulateKey(KeyShift, 0, false);
  EXPECT_EQ(edit->selectedText(), "two ");
  key(KeyRight);
  EXPECT_EQ(edit->cursorPosition(), 8u);
}

// Typing "7" shows whether the value was selected: "7" alone means that it was replaced, "107"
// that the cursor stood behind it. The pauses keep two clicks from being a double click, which
// would select the word and give "7" for the wrong reason. Once End has placed the cursor, a click
// no longer selects everything, hence "1057".
TEST_F(TextEditTest, AValueToBeReplacedIsSelectedWithTheFocus) {
  const HeldClock clock;
  const Ref<Widget> other = load("UITextEdit\n  position: 0 50\n  size: 100 20\n");
  edit->setSelectedOnFocus(true);
  edit->setText("10");
  const Point inside = edit->rect().position() + Point{20, 10};
  struct Case {
    const char* how;
    std::function<void()> act;
    const char* text;
  };
  for (const Case& c : {
           Case{"a new value", [&] { edit->setText("20"); }, "7"},
           {"the focus", [&] { other->focus(), edit->focus(); }, "7"},
           {"a click", [&] { other->focus(), click(inside); }, "7"},
           {"a second click", [&] { other->focus(), click(inside), passTime(1000), click(inside); }, "107"},
           {"a key", [&] { other->focus(), edit->focus(), key(KeyRight); }, "107"},
           {"a click after writing", [&] { type("5"), passTime(1000), click(inside); }, "7"},
           {"a click after mending a part", [&] { key(KeyEnd), type("5"), passTime(1000), click(inside); }, "1057"},
       }) {
    edit->setText("10");
    c.act();
    type("7");
    EXPECT_EQ(edit->text(), c.text) << c.how;
  }
}

TEST_F(TextEditTest, WhereTheTextWrapsEndStaysInItsLine) {
  edit->setMultiline(true);
  edit->set("textWrap", true);
  edit->setText("some words that need three lines");
  edit->setCursorPosition(0);
  key(KeyEnd);
  // The cursor stops before the space at which the line wraps. One position further it would be
  // shown at the start of the next line, and y would not be 0.
  EXPECT_EQ(edit->textLayout().pointOf(edit->cursorPosition()).y, 0);
  EXPECT_EQ(edit->text()[edit->cursorPosition()], ' ');
}

TEST_F(TextEditTest, ASelectionBeyondTheEdgeGoesOn) {
  const HeldClock clock;
  edit->setMultiline(true);
  std::string lines;
  for (int i = 0; i < 50; ++i) lines += "line\n";
  edit->setText(lines);
  edit->setCursorPosition(0);
  InputRouter::the().pressMouse({5, 5}, MouseButton::Left);
  // The pointer rests below the 20 pixel high edit. From here on only time passes, and the
  // selection must still grow, by more than four lines of five characters each, until the button
  // is released.
  InputRouter::the().moveMouse({5, 40});
  const std::size_t before = edit->selectedText().size();
  passTime(1000);
  const std::size_t held = edit->selectedText().size();
  EXPECT_GT(held, before + 20);
  InputRouter::the().releaseMouse({5, 40}, MouseButton::Left);
  passTime(1000);
  EXPECT_EQ(edit->selectedText().size(), held);
}

TEST_F(TextEditTest, WithoutACursorItsKeysScroll) {
  edit->setMultiline(true);
  edit->setSize({100, 100});
  std::string lines;
  for (int i = 0; i < 50; ++i) lines += "line\n";
  edit->setText(lines);
  edit->setEditable(false);
  // Fifty line breaks make 51 lines, the last one empty. The furthest offset is the total height
  // less the 100 pixels in view.
  const int line = edit->totalTextSize().height / 51, end = edit->totalTextSize().height - 100;
  edit->setScrollOffset({0, 20 * line});  // by the wheel
  struct Step {
    int key, offset;
  };
  const auto press = [&](std::initializer_list<Step> steps) {
    for (const Step& step : steps) {
      key(step.key);
      EXPECT_EQ(edit->scrollOffset().y, step.offset) << step.key;
    }
  };
  // Each step starts from the offset that the one before left. A page is the visible height less
  // one line, so Page Down goes from 21 lines to 21 * line + 100 - line, which is 20 * line + 100.
  press({{KeyDown, 21 * line},
         {KeyPageDown, 20 * line + 100},
         {KeyPageUp, 21 * line},
         {KeyUp, 20 * line},
         {KeyEnd, end},
         {KeyHome, 0}});
}

TEST_F(TextEditTest, StepsOverTheStageMarkerAsOneCharacter) {
  // The literal is split because "b" is a hexadecimal digit and would otherwise be read as part of
  // the escape before it. Positions count bytes: "a" is at 0, the marker at 1 to 3 and "b" at 4.
  edit->setText(
      "a\xEF\xBF\xBD"
      "b");
  edit->setCursorPosition(4);
  key(KeyLeft);
  EXPECT_EQ(edit->cursorPosition(), 1u);
  key(KeyDelete);
  EXPECT_EQ(edit->text(), "ab");
}

TEST_F(TextEditTest, OthersHearAKeyBeforeItActs) {
  std::vector<std::string> before;
  // The list gets the text as it is before each key acts. "B" is consumed here, so the text is
  // still "a" when "C" arrives. The root adds key codes to the same list, but only for keys that
  // the edit leaves to it.
  connect(nullptr, edit->keyPressed, [&](int code, int, int) {
    before.push_back(edit->text());
    return code == 'B';
  });
  connect(nullptr, root().keyPressed, [&](int code, int, int) { before.push_back(std::to_string(code)); });
  type("abc");
  EXPECT_EQ(edit->text(), "ac");  // a consumed key types nothing
  EXPECT_THAT(before, ElementsAre("", "a", "a"));
  before.clear();
  key(KeyUp);  // one line has no use for it
  edit->setPassedKeys({"Left"});
  key(KeyLeft);
  EXPECT_THAT(before, ElementsAre("ac", std::to_string(KeyUp), "ac", std::to_string(KeyLeft)));
  EXPECT_EQ(edit->cursorPosition(), 2u);
  // The root's handler refers to the local list, which ends with this function.
  root().keyPressed.clear();
}

TEST_F(TextEditTest, ModifiersBringNoTextOfAKeyThatWalks) {
  constexpr int kEight = KeyNumpad0 + 8;
  edit->setPassedKeys({"Numpad8"});
  connect(nullptr, root().keyPressed, [](Widget&, int code, int, int) { return code == kEight; });
  key(kEight);
  // Shift is not consumed by anyone, yet it must not make the edit accept text again while the
  // consumed key is still repeating.
  key(KeyShift);
  InputRouter::the().typeText("8");  // the system goes on repeating it
  EXPECT_EQ(edit->text(), "");
  root().keyPressed.clear();
}

TEST_F(TextEditTest, AChangeMayBeTakenBackByItsHandler) {
  // The handler sets the text from within the change it is told of. That nested change brings back
  // a text without "!", so it ends there, and the cursor must stand behind "a" for "b" to follow.
  connect(nullptr, edit->textChanged, [&](const std::string& now, const std::string& old) {
    if (now.find('!') != now.npos) edit->setText(old);
  });
  type("a!b");
  EXPECT_EQ(edit->text(), "ab");
}

TEST_F(TextEditTest, ScrollsToItsCursor) {
  Point offset;
  connect(nullptr, edit->textAreaUpdated, [&](Point at, Size, Size) { offset = at; });
  type(std::string(60, 'w'));
  EXPECT_GT(offset.x, 100);
  key(KeyHome);
  EXPECT_EQ(offset.x, 0);
  edit->setMultiline(true);
  edit->setText("one\ntwo\nthree\nfour");
  edit->setCursorPosition(0);
  // The lines start at 0, 4, 8 and 14, so three steps down reach "four". Enter there leaves an
  // empty line above it.
  for (int i = 0; i < 3; ++i) key(KeyDown);
  EXPECT_EQ(edit->cursorPosition(), 14u);
  EXPECT_GT(offset.y, 0);
  key(KeyEnter);
  EXPECT_EQ(edit->text(), "one\ntwo\nthree\n\nfour");
}

TEST_F(ToolkitTest, TheWheelScrollsATextWithoutABarUntilItsEnd) {
  auto widget = load("UITextEdit\n  size: 100 40\n  multiline: true\n  text-align: topLeft\n");
  widget->setText("1\n2\n3\n4\n5\n6\n7\n8");
  auto& edit = static_cast<TextEdit&>(*widget);
  const int end = edit.totalTextSize().height - 40;
  // A turn that moves nothing returns false, which ends the loop at the last offset. The assertion
  // stops it should the text scroll past its end.
  InputRouter& router = InputRouter::the();
  while (router.turnWheel({50, 20}, MouseWheel::Down)) ASSERT_LE(edit.scrollOffset().y, end);
  EXPECT_EQ(edit.scrollOffset().y, end);
  EXPECT_TRUE(router.turnWheel({50, 20}, MouseWheel::Up));
  EXPECT_LT(edit.scrollOffset().y, end);
}

TEST_F(TextEditTest, ASilentChangeLeavesNoSelectionAndNoScrollingBehind) {
  type(std::string(60, 'w'));
  edit->setSelection(50, 60);
  // The old selection and cursor lie far beyond the two new characters. Both must be brought into
  // the text, or "c" would not land behind "ab".
  edit->setText("ab", true);
  EXPECT_FALSE(edit->hasSelection());
  EXPECT_EQ(edit->scrollOffset(), Point());
  type("c");
  EXPECT_EQ(edit->text(), "abc");
}

TEST_F(TextEditTest, PastesALineWithoutItsEnd) {
  const auto pasted = [this](const char* text) {
    edit->setText("");
    Window::the().setClipboardText(text);
    key('V', PrimaryModifier);
    return edit->text();
  };
  EXPECT_EQ(pasted("practice\r\n"), "practice");
  // Line breaks at the end are dropped and one in the middle becomes a space; the space that was
  // already there stays.
  EXPECT_EQ(pasted("two\nlines \n\n"), "two lines ");
  edit->setMultiline(true);
  EXPECT_EQ(pasted("two\nlines\n"), "two\nlines\n");
}

TEST_F(TextEditTest, ShowsAPasswordToNobody) {
  edit->setPassword(true);
  type("secret");
  Window::the().setClipboardText("before");
  key('A', PrimaryModifier);
  key('C', PrimaryModifier);
  EXPECT_EQ(Window::the().clipboardText(), "before");
  // The layout holds one dot for each character, so what is painted does not contain the password.
  EXPECT_EQ(edit->textLayout().text(), std::string(6, '\x95'));
}

TEST_F(ToolkitTest, ColouredTextsComeInTwoForms) {
  auto describe = [](const Value& value) {
    const ColoredText colored = coloredText(value);
    std::string out = colored.text;
    for (const TextLayout::Run& run : colored.runs)
      out += fmt::format("|{}+{} {}", run.first, run.length, run.isPlain ? "plain" : run.color.text());
    for (auto [first, length] : colored.events) out += fmt::format("|event {}+{}", first, length);
    return out;
  };
  // "{9}" and "{x, y}" stay as written, since neither names a colour. "Level " is 6 characters
  // long, so the run of "12" is 6+2 and that of "of {9}" is 9+6.
  EXPECT_EQ(describe("Level {12, #00ff00} {of {9}, red}, {x, y}"),
            "Level 12 of {9}, {x, y}|6+2 #00ff00ff|9+6 #ff0000ff");
  EXPECT_EQ(describe("{ask [text-event]trade[/text-event], white}"), "ask trade|0+4 #ffffffff|4+5 #ffffffff|event 4+5");
  // A list alternates text and colour, and braces inside its texts have no meaning.
  EXPECT_EQ(describe(List{"{a, red}", "#0000ff", "b", "red"}), "{a, red}b|0+8 #0000ffff|8+1 #ff0000ff");
  EXPECT_EQ(describe(std::string(200'000, '{')).size(), 200'000u);  // and in no time
}

}  // namespace
}  // namespace qn
