/*
 * Drives the boxes as a player would, with simulated keys, mouse and time, and checks what their
 * handlers heard, in which order, and where the widgets ended up. The fixture first imports the
 * styles that the boxes are built from; without them the boxes would lack the children that the
 * tests look up by id. Handlers mostly write into one list, which starts empty for each test.
 * Positions count on a root of 800 by 600.
 */
#include "engine/graphics/keys.h"
#include "engine/script/script_host.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/library/input_box.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/published.h"
#include "engine/toolkit/toolkit_test.h"

// Windows, message boxes and input boxes.

namespace qn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class BoxesTest : public ToolkitTest {
 protected:
  BoxesTest() {
    // These styles depend on each other by id: the text area ends at messageBoxSeparator, which
    // sits on holder, so a higher holder leaves less room for the text. The sizes given here enter
    // into the numbers that the tests expect.
    LayoutLoader::the().importStyle(R"(
QtButton < UIButton
MessageBoxWindow < UIMessageBox
  UILabel
    id: title
  UILabel
    id: content
  UIWidget
    id: holder
    height: 20
    anchors.left: parent.left
    anchors.right: parent.right
    anchors.bottom: parent.bottom
  UIWidget
    id: messageBoxSeparator
    anchors.bottom: holder.top
MessageBoxScrollBar < UIScrollBar
  id: textScrollBar
  width: 12
  UIButton
    id: decrementButton
  UIButton
    id: incrementButton
  UIButton
    id: sliderButton
MessageBoxText < UIScrollArea
  anchors.top: parent.top
  anchors.bottom: messageBoxSeparator.top
  vertical-scrollbar: textScrollBar
InputBoxWindow < UIInputBox
  width: 200
  layout:
    type: verticalBox
    fit-children: true
InputBoxLabel < UILabel
InputBoxLineEdit < UITextEdit
  height: 20
InputBoxTextEdit < UITextEdit
  height: 20
  multiline: true
InputBoxCheckBox < UICheckBox
InputBoxComboBox < UIComboBox
InputBoxSpinBox < UISpinBox
  focusable: true
InputBoxButtonsPanel < UIWidget
InputBoxButton < UIButton
  size: 50 20
)");
  }
  std::vector<std::string> heard;
  // Makes a handler that takes no arguments and notes the word. It keeps the address of the
  // fixture, so it must not run after the test has ended.
  auto hear(std::string what) {
    return [this, what] { heard.push_back(what); };
  }
};

TEST_F(BoxesTest, AWindowSpeaksOfBareKeysAndReleasesItsBlockOnce) {
  auto widget = load("UIWindow\n  size: 100 100\n");
  auto& window = static_cast<WindowWidget&>(*widget);
  connect(nullptr, window.enterPressed, hear("enter"));
  connect(nullptr, window.escapePressed, hear("escape"));
  window.setHotkeyBlock(Record{{"release", toCallable(hear("release"))}});
  window.focus();
  // Five key events follow, but only two are heard: the repeated Enter and the keys held with Ctrl
  // or Shift do not count.
  InputRouter::the().repeatKey(KeyEnter, 0, 0);
  InputRouter::the().repeatKey(KeyEnter, 0, 30);
  InputRouter::the().repeatKey(KeyEnter, CtrlModifier, 0);
  key(KeyEscape, ShiftModifier);
  key(KeyEscape);
  window.destroy();
  // The Ref above still holds the window, so this second call reaches a live object; the block
  // must not be released again.
  window.destroy();
  EXPECT_THAT(heard, ElementsAre("enter", "escape", "release"));
}

TEST_F(BoxesTest, ADialogStaysOverTheWindowThatOpenedIt) {
  const auto window = Widget::create<WindowWidget>("UIWindow", &root());
  window->setSize({400, 300});
  window->focus();
  const Ref<MessageBox> question = displayInfoBox("Title", "Text");
  // Focus may raise the window among its siblings, but not above the box that it opened.
  window->focus();
  EXPECT_GT(root().childPosition(question.get()), root().childPosition(window.get()));
}

TEST_F(BoxesTest, AWindowIsDraggedInsideItsParent) {
  auto window = load("UIWindow\n  size: 100 100\n  anchors.centerIn: parent\n");
  // Centred: (800 - 100) / 2 and (600 - 100) / 2.
  EXPECT_EQ(window->position(), Point(350, 250));
  InputRouter::the().pressMouse({360, 260}, MouseButton::Left);
  InputRouter::the().moveMouse({370, 265});
  // The window moves by as much as the pointer, 10 and 5, and keeps the point where it was
  // grabbed.
  EXPECT_EQ(window->position(), Point(360, 255));
  InputRouter::the().moveMouse({-50, 900});
  InputRouter::the().releaseMouse({-50, 900}, MouseButton::Left);
  // Unbounded it would be at (-60, 890). It has to stay within 0 to 700 and 0 to 500.
  EXPECT_EQ(window->position(), Point(0, 500));
  root().setSize({400, 300});
  Interface::the().paint();
  EXPECT_EQ(window->position(), Point(0, 200));
  root().setSize({800, 600});
  Interface::the().paint();
  // The smaller root pushed the window up to 300 - 100 = 200, but its wished place was not lost:
  // it returns when there is room again.
  EXPECT_EQ(window->position(), Point(0, 500));
}

TEST_F(BoxesTest, AWindowHigherThanTheScreenShowsItsTitleAndIsDraggedUpToItsButtons) {
  auto window = load("UIWindow\n  size: 100 700\n  anchors.centerIn: parent\n");
  // Centring would give (600 - 700) / 2 = -50 and hide the title, so the top edge wins.
  EXPECT_EQ(window->position(), Point(350, 0));
  InputRouter::the().pressMouse({360, 300}, MouseButton::Left);
  InputRouter::the().moveMouse({360, 10});
  // The pointer went up by 290, but the window stops at 600 - 700 = -100, where its lower edge
  // meets that of the root.
  EXPECT_EQ(window->position(), Point(350, -100));
  InputRouter::the().moveMouse({360, 500});
  InputRouter::the().releaseMouse({360, 500}, MouseButton::Left);
  EXPECT_EQ(window->position(), Point(350, 0));
}

TEST_F(BoxesTest, ABoxIsAsLargeAsItsMessageNeeds) {
  auto small = displayInfoBox("Title", "Hello");
  EXPECT_EQ(small->width(), 246);
  EXPECT_EQ(small->height(), small->find("content").textSize().height + 84);
  auto bare = displayGeneralBox("Title", "", {});
  EXPECT_EQ(bare->height(), 56);

  std::string words;
  // 15000 characters, far more than fit on the screen, so the box meets its limits: at most 800 -
  // 40 wide and 600 - 40 high.
  for (int i = 0; i < 3000; ++i) words += "word ";
  auto large = displayInfoBox("Title", words);
  EXPECT_GT(large->width(), 700);
  EXPECT_LE(large->width(), 760);
  EXPECT_EQ(large->height(), 560);
  Widget& text = large->find("content");  // all of it can be scrolled to, above the buttons
  EXPECT_EQ(text.height(), text.textSize().height);
  EXPECT_LE(text.parent()->rect().bottom(), large->find("holder").rect().y);

  auto many = displayGeneralBox("Title", "?", {{"Ok", {}}, {"Cancel", {}}, {"ten bytes!", {}}, {"ten bytes!", {}}});
  const auto& buttons = many->find("holder").children();
  EXPECT_EQ(buttons[0]->width(), 48);
  EXPECT_EQ(buttons[1]->width(), 58);
  // Buttons are lined up from the right: the first is the rightmost and the next ends 10 pixels
  // before it. The last one is therefore the one that could stick out on the left.
  EXPECT_EQ(buttons[1]->rect().right(), buttons[0]->rect().x - 10);
  EXPECT_GE(buttons[3]->rect().x, many->rect().x);  // all of them have room
}

TEST_F(BoxesTest, KeysAndButtonsCloseASimpleBoxAlike) {
  expectLog("a handler fails");
  // Two ways to cancel, by Escape and by a click on the button. Both must reach the same signal
  // and then destroy the box.
  const std::function<void(MessageBox&)> ways[] = {[&](MessageBox& box) {
                                                     passTime(500);
                                                     key(KeyEnter);  // meant for a box before it
                                                     EXPECT_FALSE(box.isDestroyed());
                                                     key(KeyEscape);
                                                   },
                                                   [](MessageBox& box) { box.find("holder").children()[0]->click(); }};
  for (const auto& way : ways) {
    auto box = displayCancelBox("Title", "Wait");
    connect(nullptr, box->cancelled, [&] {
      // Noted before the throw, so the list proves that the handler ran although it failed.
      heard.push_back("cancel");
      throw std::runtime_error("a handler fails");
    });
    way(*box);
    EXPECT_TRUE(box->isDestroyed());
  }
  EXPECT_THAT(heard, ElementsAre("cancel", "cancel"));

  // A general box leaves closing to its handlers. These only take notes, so the box survives both
  // Enter and the click; Escape has no handler here and adds nothing to the list.
  auto general = displayGeneralBox("Title", "?", {{"Yes", hear("yes")}}, hear("enter"));
  passTime(500);
  key(KeyEscape);
  key(KeyEnter);
  general->find("holder").children()[0]->click();
  EXPECT_FALSE(general->isDestroyed());
  EXPECT_THAT(heard, ElementsAre("cancel", "cancel", "enter", "yes"));
}

TEST_F(BoxesTest, AFormHandsOverItsValuesInOrder) {
  List given;
  auto box = make<InputBox>("Title", [&](const List& values) { given = values; });
  box->addLineEdit("Name", "Bo", 4);
  box->addLabel("or");
  box->addCheckBox("All", true);
  // Three lines of the 20 pixels that the style gives to one.
  EXPECT_EQ(box->addTextEdit({}, "a\nb", 0, 3).height(), 60);
  box->display();
  EXPECT_EQ(box->parent(), &root());
  EXPECT_EQ(box->text(), "Title");
  type("ringer");  // the first field has the focus, room for four letters, and a text to be replaced
  key(KeyEnter);
  // Three values for four additions: a label has none. The order is that of adding, not of kind.
  EXPECT_EQ(Value(given), Value(List{"ring", true, "a\nb"}));
  EXPECT_TRUE(box->isDestroyed());

  box = make<InputBox>("Title", [&](const List& values) { given = values; });
  // The starting value 50 is beyond the maximum and is brought down to 10.
  box->addSpinBox("Number", 1, 10, 50);
  box->addComboBox("Colour", {"red", "blue"});
  box->display();
  box->accept();
  ASSERT_EQ(given.size(), 2u);
  EXPECT_EQ(given[0], Value(10));
  // A combo box hands over a record of the chosen option, here the first one, as nothing else was
  // picked.
  EXPECT_EQ(given[1].record().get("text"), Value("red"));

  auto asked = displayInputBox(
      "Title", "", [&](std::string text) { heard.push_back(text); }, hear("cancelled"), "x");
  // The empty text makes no label, so the field itself is the first child, and it has the focus.
  EXPECT_TRUE(asked->children()[0]->hasKeys());
  key(KeyEscape);
  EXPECT_THAT(heard, ElementsAre("cancelled"));
  EXPECT_EQ(logged, "");
}

TEST_F(BoxesTest, AFormClosesEvenWhenItsHandlerFails) {
  expectLog("a handler fails");
  const auto fail = [] { throw std::runtime_error("a handler fails"); };
  // Enter runs the first handler and Escape the second. Both throw, and the box has to be gone
  // after either.
  for (int code : {KeyEnter, KeyEscape}) {
    auto box = displayInputBox(
        "Title", "Name", [&](const std::string&) { fail(); }, fail);
    key(code);
    EXPECT_TRUE(box->isDestroyed());
  }
}

TEST_F(BoxesTest, ScriptsOpenBoxesToo) {
  ScriptHost& host = ScriptHost::the();
  publishLibrary(host);
  // An ASSERT leaves only this lambda, not the test, so after a script that does not compile the
  // test goes on.
  const auto run = [&](const char* text) {
    const auto script = host.compile(text, "boxes");
    ASSERT_TRUE(script.function) << script.error;
    script.function->call({});
  };
  // Each handler notes the class of its argument: a button's callback gets the button, the Enter
  // handler gets the box. The named field anchor stands among the buttons but does not count as
  // one.
  run(R"(
heard = {}
local function hear(what) return function(of) table.insert(heard, what .. of:getClassName()) end end
box = displayGeneralBox("Title", "Really?", {{text = "Yes", callback = hear("yes ")}, {text = "No"}, anchor = 6},
                        hear("enter "), function(box) box:destroy() end)
)");
  auto* box = fromValue<MessageBox*>(host.global("box"));
  const auto& buttons = box->find("holder").children();
  ASSERT_EQ(buttons.size(), 2u);
  passTime(500);
  buttons[0]->click();
  key(KeyEnter);
  key(KeyEscape);
  EXPECT_TRUE(box->isDestroyed());

  // The numbers do not fit in 32 signed bits (at most 2147483647), so the value must come through
  // without being cut.
  run(R"(
displayNumberInputBox("Title", "Gold", function(gold) table.insert(heard, gold) end, nil, 0, 5000000000, 4000000000)
)");
  key(KeyEnter);
  run("displayNumberInputBox('Title', 'Gold', function(gold) table.insert(heard, gold or 'none') end)");
  // Delete removes the preset text, which is selected. An empty field gives nil to the script,
  // noted as 'none'.
  key(KeyDelete);
  key(KeyEnter);
  run("displayInputBox('Title', nil, function(text) table.insert(heard, text) end, nil, 'Bo')");
  key(KeyEnter);
  EXPECT_EQ(host.global("heard").plain(),
            Value(List{"yes UIButton", "enter UIMessageBox", 4'000'000'000, "none", "Bo"}));
}

}  // namespace
}  // namespace qn
