/*
 * Drives the input router with synthetic mouse and key events and checks which widgets hear them,
 * and in what order. The fixtures build small widget trees, and hear() hooks a signal so that its
 * firing adds a name to a shared log, while the given answer decides whether the event goes on. A
 * test presses, moves or types, then compares the log with the expected sequence through
 * takeHeard(), which also empties it. The later fixtures build on the first: one adds a dialog and
 * a text line that compete for the keys, the next turns that dialog into a question on a held
 * clock.
 */
#include "engine/base/held_clock.h"
#include "engine/graphics/keys.h"
#include "engine/script/script_host.h"
#include "engine/system/test_loop.h"
#include "engine/toolkit/drag_source.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Two windows beside each other, with a button in each.
class InputTest : public ToolkitTest {
 protected:
  // left spans x from 0 to 100 and right from 100 to 200, each with its button in the top left 50
  // by 50. So {10, 10} hits leftButton, {80, 80} the empty part of left, {110, 10} rightButton and
  // {150, 80} the empty part of right. The tests rely on these points. The blue of $active makes
  // it visible in the looks who has the keys.
  InputTest() {
    const std::string button = "  UIWidget\n    id: button\n    size: 50 50\n    $active:\n      color: blue\n";
    load("UIWidget\n  id: left\n  size: 100 100\n" + button);
    load("UIWidget\n  id: right\n  position: 100 0\n  size: 100 100\n" + button);
    left = root().childById("left");
    right = root().childById("right");
    leftButton = &left->find("button");
    rightButton = &right->find("button");
  }
  template <class S>
  void hear(Widget* widget, S Widget::*signal, std::string name, bool answer = false) {
    // The handler drops the signal's arguments, so one helper fits signals of different shapes. A
    // false answer lets the event bubble on, which is how a test sees the whole chain of hearers.
    connect(nullptr, widget->*signal, [this, name, answer] {
      heard.push_back(name);
      return answer;
    });
  }
  // Emptying the log with the same call means that the next expectation sees just what has
  // happened since this one.
  std::vector<std::string> takeHeard() { return std::exchange(heard, {}); }

  InputRouter& router = InputRouter::the();
  Widget *left, *right, *leftButton, *rightButton;
  std::vector<std::string> heard;
};

TEST_F(InputTest, APressedWidgetHearsMovesAndReleaseOutsideToo) {
  hear(leftButton, &Widget::mouseMoved, "move");
  hear(leftButton, &Widget::mouseReleased, "release");
  hear(leftButton, &Widget::clicked, "click");
  router.pressMouse({10, 10}, MouseButton::Left);
  EXPECT_TRUE(leftButton->isPressed());
  // The pointer is now over right, yet leftButton hears the move and later the release, because
  // the press was on it. It gets no click, since the button goes up elsewhere.
  router.moveMouse({150, 80});
  router.releaseMouse({150, 80}, MouseButton::Left);
  EXPECT_FALSE(leftButton->isPressed());
  EXPECT_THAT(takeHeard(), ElementsAre("move", "release"));
  click({10, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("release", "click"));
  // This click and the next are checked together. The right button gives a release but no click,
  // and the disabled widget hears neither, so a single entry is left.
  click({10, 10}, MouseButton::Right);
  leftButton->setEnabled(false);
  click({10, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("release"));
}

TEST_F(InputTest, ASecondClickMayBeADoubleClick) {
  hear(leftButton, &Widget::clicked, "click");
  // leftButton has no handler for the double click, so it bubbles up to left, whose true takes the
  // place of the second click. The third click starts a new count and is a plain one again.
  hear(left, &Widget::doubleClicked, "double", true);
  click({10, 10});
  click({10, 10});
  click({10, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("click", "double", "click"));
}

TEST_F(InputTest, TheSecondPressOfADoubleClickIsMeantForNothingNew) {
  Ref<Widget> question;
  connect(nullptr, leftButton->clicked, [&] {
    heard.push_back("click");
    // The new widget covers 60 by 60 from the corner and so lies over leftButton at {10, 10}. The
    // second press therefore has another target than the first and is dropped, instead of
    // answering something that has just appeared.
    question = load("UIWidget\n  size: 60 60\n");
    hear(question.get(), &Widget::mousePressed, "question");
  });
  hear(leftButton, &Widget::mouseReleased, "release");
  click({10, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("release", "click"));
  click({10, 10});
  EXPECT_THAT(takeHeard(), IsEmpty());
  click({10, 10});  // a third one is meant for it
  EXPECT_THAT(takeHeard(), ElementsAre("question"));
  question->destroy();
  click({10, 10});  // closed by the press before
  EXPECT_THAT(takeHeard(), IsEmpty());
  // Unlike the click before, this one counts as a first press, so leftButton hears it although the
  // last press went to the question.
  clickAnew({10, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("release", "click"));
}

TEST_F(InputTest, TheReleaseOfAPressThatClosedSomethingReachesNobody) {
  hear(leftButton, &Widget::mouseReleased, "release");
  const Ref<Widget> menu = load("UIWidget\n  size: 60 60\n");
  // The menu is gone between press and release, so leftButton lies under the pointer when the
  // button goes up. It must not take that release for its own, as it never got the press.
  connect(nullptr, menu->mousePressed, [&] {
    menu->destroy();
    return true;
  });
  click({10, 10});
  EXPECT_THAT(takeHeard(), IsEmpty());
}

TEST_F(InputTest, HoveringAChildLeavesTheParentWhichStaysHovered) {
  hear(left, &Widget::hoverChanged, "window");
  hear(leftButton, &Widget::hoverChanged, "button");
  router.moveMouse({80, 80});
  router.moveMouse({10, 10});
  // The entries are left being entered at {80, 80}, then left losing the pointer and its button
  // gaining it at {10, 10}. The signal follows the innermost widget, while isHovered() stays true
  // for the parent around it.
  EXPECT_THAT(takeHeard(), ElementsAre("window", "window", "button"));
  EXPECT_TRUE(left->isHovered());
  left->hide();
  EXPECT_THAT(takeHeard(), ElementsAre("button"));
  EXPECT_FALSE(left->isHovered());
  left->show();
  Interface::the().paint();  // the pointer rests where the window appears
  EXPECT_TRUE(leftButton->isHovered());
  // The innermost hovered widget goes first, so hiding left must clear its hover state without
  // that child to start from.
  leftButton->destroy();
  left->hide();
  EXPECT_FALSE(left->isHovered());
}

TEST_F(InputTest, AGrabberHearsEverythingFirst) {
  hear(leftButton, &Widget::clicked, "click left");
  hear(rightButton, &Widget::clicked, "click right");
  router.grabMouse(*left);
  click({110, 10});
  EXPECT_THAT(takeHeard(), IsEmpty());  // it has no handler: the press ends there
  click({10, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("click left"));  // what is inside it works on
  // Now the grabber has handlers, and their false lets the events go on to what lies under the
  // pointer: the press and the release come to it first, then rightButton still gets its click.
  hear(left, &Widget::mousePressed, "grabbed", false);
  hear(left, &Widget::mouseReleased, "released", false);
  click({110, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("grabbed", "released", "click right"));
  left->destroy();
  EXPECT_FALSE(router.mouseGrabber());
}

TEST_F(InputTest, TheWheelIsAKeyOnlyOverItsAreaOrForWhoeverWaitsForOne) {
  // turnWheel() answers true when the notch is used up, so false is what leaves it to count as a
  // key.
  const auto isKey = [&](Point at) { return !router.turnWheel(at, MouseWheel::Down); };
  EXPECT_TRUE(isKey({110, 10}));
  // Before this call a notch counted as a key over right too. With a main view set, it does so
  // over left but no longer over right.
  router.setMainView(*left);
  EXPECT_TRUE(isKey({10, 10}));
  EXPECT_FALSE(isKey({110, 10}));
  const Ref<Widget> over = load("UIWidget\n  size: 60 60\n");
  EXPECT_FALSE(isKey({10, 10}));
  // With the keyboard grabbed, a notch is a key even where the new widget covers the main view.
  router.grabKeyboard(*over);
  EXPECT_TRUE(isKey({10, 10}));
}

TEST_F(InputTest, AGrabberOfKeysLeavesThemToAMessageThatComesUpOverIt) {
  hear(left, &Widget::keyDown, "grabber", true);
  hear(right, &Widget::keyDown, "message", true);
  for (Widget* window : {left, right, left}) {
    window->focus();
    // The log is empty in the first round alone, so the grab is made once and lasts through all
    // three. In the second round right lies above left and has the focus, so it hears the key; in
    // the third the old grab works again.
    if (!heard.size()) router.grabKeyboard(*left);
    key('A');
  }
  EXPECT_THAT(takeHeard(), ElementsAre("grabber", "message", "grabber"));
}

TEST_F(InputTest, ALockLeavesOneWindowAndLaterOnes) {
  hear(leftButton, &Widget::clicked, "left");
  hear(rightButton, &Widget::clicked, "right");
  connect(&root(), root().keyDown, [this] { heard.push_back("key"); });
  router.lockInput(*left);
  clickAnew({10, 10});
  clickAnew({110, 10});
  key('A');
  EXPECT_THAT(takeHeard(), ElementsAre("left"));
  // It opens after the lock and lies over rightButton, so the same point that was dead a moment
  // ago now reaches a widget.
  auto box = load("UIWidget\n  id: box\n  position: 100 0\n  size: 50 50\n");
  hear(box.get(), &Widget::clicked, "box");
  clickAnew({110, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("box"));
  box->destroy();
  // Hiding the holder ends its lock: right hears the click again, and the key gets as far as the
  // root.
  left->hide();
  clickAnew({110, 10});
  key('A');
  EXPECT_THAT(takeHeard(), ElementsAre("right", "key"));
  router.unlockInput(*left);  // harmless
  left->show();
  // Here the holder is a child, and it is its parent that gets hidden. The lock must end all the
  // same, or no visible widget could release it.
  router.lockInput(*leftButton);
  left->hide();  // with the holder inside
  clickAnew({110, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("right"));
  left->show();
  router.lockInput(*left);
  // The reference keeps the widget while it has no parent, so that its removal from the tree is
  // what ends the lock here.
  const Ref<Widget> removed(left);
  root().removeChild(left);
  clickAnew({110, 10});
  EXPECT_THAT(takeHeard(), ElementsAre("right"));
  // The handler captures this fixture but hangs on the root, which the test has not made, so it is
  // taken off before the fixture goes.
  root().keyDown.clear();
}

TEST_F(InputTest, EscapeGoesToTheWindowOnTop) {
  auto chat = load("UITextEdit\n  size: 50 20\n");
  chat->focus();
  // The letter matters: with a line begun, the window that opens leaves the keys to the chat.
  // Otherwise it would have the focus itself, and Escape would reach it without going ahead of
  // anybody.
  type("a");
  auto window = load("UIWidget\n  size: 50 50\n  draggable: true\n");
  showOnTop(*window);
  EXPECT_TRUE(chat->hasKeys());
  hear(window.get(), &Widget::keyDown, "escape");
  key(KeyEscape);
  EXPECT_THAT(takeHeard(), ElementsAre("escape"));
}

TEST_F(InputTest, ADragMovesAWindowAndDropsIt) {
  left->setDraggable(true);
  Point grip;
  connect(nullptr, left->dragEntered, [&](Point at) {
    // The point is that of the press, not of the move that began the drag. So grip is {80, 80},
    // and the move to {110, 10} asks for {30, -70}, which keepInsideParent() turns into {30, 0}.
    grip = at - left->position();
    return true;
  });
  connect(nullptr, left->dragMoved, [&](Point at, Point) {
    left->setPosition(at - grip);
    left->keepInsideParent();
  });
  hear(left, &Widget::clicked, "click");
  connect(nullptr, rightButton->dropped, [&](Widget& what, Point) {
    heard.push_back("drop " + what.id());
    return true;
  });
  connect(nullptr, left->dragLeft,
          [&](Widget* on, Point) { heard.push_back("left on " + (on ? on->id() : "nothing")); });
  router.pressMouse({80, 80}, MouseButton::Left);
  // One pixel is still within a click, so nothing is dragged yet.
  router.moveMouse({81, 80});
  EXPECT_FALSE(router.draggedWidget());
  router.moveMouse({110, 10});
  EXPECT_EQ(router.draggedWidget(), left);
  EXPECT_EQ(left->position(), Point(30, 0));  // kept inside
  router.releaseMouse({110, 10}, MouseButton::Left);
  // The receiver hears the drop before the dragged widget learns who took it. No click follows,
  // though the press was on left.
  EXPECT_THAT(takeHeard(), ElementsAre("drop left", "left on button"));
  EXPECT_FALSE(router.draggedWidget());
}

TEST_F(InputTest, AClickHasTheModifiersOfItsPressAndADropThoseOfItsEnd) {
  leftButton->setDraggable(true);
  int seen = 0;
  const auto look = [&] { return seen = router.modifiers(), true; };
  connect(nullptr, leftButton->dragEntered, [] { return true; });
  connect(nullptr, rightButton->dropped, look);
  connect(nullptr, leftButton->clicked, look);
  // For a drop, modifiers() looks at the keys that are held, so Shift has to go down on the window
  // itself.
  const auto hold = [](bool isDown) { Window::the().simulateKey(KeyShift, 0, isDown); };
  for (const auto& [from, to, end, expected] :
       std::vector<std::tuple<bool, bool, Point, int>>{{true, false, {10, 10}, ShiftModifier},
                                                       {false, true, {10, 10}, 0},
                                                       {true, false, {110, 10}, 0},
                                                       {false, true, {110, 10}, ShiftModifier}}) {
    // Without a pause, the next press at the same point could count as the second of a double
    // click and give no click.
    passTime(1000);
    hold(from);
    router.pressMouse({10, 10}, MouseButton::Left);
    hold(to);
    router.moveMouse(end);
    router.releaseMouse(end, MouseButton::Left);
    hold(false);
    EXPECT_EQ(seen, expected) << from << end.x;
  }
}

TEST_F(InputTest, AKeyKeepsTheModifiersThatItUsesAsItGoesDown) {
  router.usedModifiers = [](int key, int modifiers) { return key == KeyF1 ? 0 : modifiers; };
  left->focus();
  connect(nullptr, left->keyPressed, [&](Widget&, int, int modifiers, int) {
    heard.push_back(std::to_string(modifiers));
    return true;
  });
  for (const int pressed : {int{KeyF1}, int{KeyF12}}) {
    router.pressKey(pressed, ShiftModifier);
    router.repeatKey(pressed, ShiftModifier, 0);
    // Alt comes too late: the modifiers were settled at pressKey(). F1 uses none and reports 0
    // twice, F12 reports Shift twice, and Alt shows up in neither.
    router.repeatKey(pressed, ShiftModifier | AltModifier, 500);
    router.releaseKey(pressed, 0);
  }
  router.usedModifiers = nullptr;
  const std::string shift = std::to_string(ShiftModifier);
  EXPECT_THAT(takeHeard(), ElementsAre("0", "0", shift, shift));
}

/// It can be dragged out of its place.
class SlotWidget : public Widget, public DragSource {
 protected:
  // The whole widget is the click area, so how far the pointer moves inside it does not matter.
  // From {310, 10} to {330, 35} stays within 300 to 340 and is a click, while x of 341 is outside
  // and begins a drag.
  Rect clickArea(Point) const override { return rect(); }
};

TEST_F(InputTest, ASlotIsClickedUntilThePointerLeavesItAndAWindowIsDragged) {
  const struct {
    const char* what;
    Point pressed, released;
    const char* heard;
  } cases[] = {
      {"inside", {310, 10}, {330, 35}, "click"},
      {"out of it", {310, 10}, {341, 10}, "drag"},
      {"a window", {80, 80}, {87, 80}, "drag"},
      {"a row in the window", {10, 10}, {17, 10}, "release"},
  };
  const auto slot = make<SlotWidget>();
  root().addChild(slot);
  slot->setRect({300, 0, 40, 40});
  for (Widget* each : {static_cast<Widget*>(slot.get()), left}) {
    each->setDraggable(true);
    hear(each, &Widget::dragEntered, "drag", true);
    hear(each, &Widget::clicked, "click");
  }
  // In the last case the press is on leftButton. The same 7 pixels that drag the window from its
  // empty part leave it in place here and end as the button's release.
  hear(leftButton, &Widget::mouseReleased, "release", true);
  for (const auto& [what, pressed, released, expected] : cases) {
    router.pressMouse(pressed, MouseButton::Left);
    router.moveMouse(released);
    router.releaseMouse(released, MouseButton::Left);
    EXPECT_THAT(takeHeard(), ElementsAre(expected)) << what;
  }
}

TEST_F(InputTest, EscapeGivesUpADragAndNothingElse) {
  left->setDraggable(true);
  connect(nullptr, left->dragEntered, [](Point) { return true; });
  connect(nullptr, left->dragLeft, [&](Widget* on, Point) { heard.push_back(on ? on->id() : "nothing"); });
  hear(right, &Widget::dropped, "drop", true);
  hear(left, &Widget::mouseReleased, "release");
  hear(left, &Widget::keyDown, "key");
  left->focus();
  router.pressMouse({80, 80}, MouseButton::Left);
  router.moveMouse({110, 10});
  // The drag uses up this Escape, so left does not log a key although it has the focus. dragLeft
  // gets no receiver, hence "nothing".
  key(KeyEscape);
  EXPECT_FALSE(router.draggedWidget());
  // The mouse button is still down after the drag was given up. Neither the drop on right nor the
  // release on left may come from it.
  router.moveMouse({120, 10});
  router.releaseMouse({120, 10}, MouseButton::Left);
  EXPECT_THAT(takeHeard(), ElementsAre("nothing"));
  key(KeyEscape);
  EXPECT_THAT(takeHeard(), ElementsAre("key"));
}

TEST_F(InputTest, KeysFollowTheFocusUpToTheRoot) {
  left->focus();
  // Focusing a window gives the keys to the child chosen in it, here leftButton. From there they
  // bubble up to left, whose true ends the way.
  EXPECT_TRUE(leftButton->hasKeys());
  hear(leftButton, &Widget::keyDown, "button");
  hear(left, &Widget::keyDown, "window", true);
  hear(right, &Widget::focusChanged, "focus");
  key('A');
  EXPECT_THAT(takeHeard(), ElementsAre("button", "window"));
  right->focus();
  key('A');
  EXPECT_THAT(takeHeard(), ElementsAre("focus"));
  // isFocused() is about the choice inside the parent, hasKeys() about the whole chain up to the
  // root. Just the latter brings the $active look.
  EXPECT_TRUE(leftButton->isFocused());  // still its window's chosen child
  EXPECT_FALSE(leftButton->hasKeys());
  EXPECT_EQ(rightButton->looks().color.text(), "#0000ffff");
  EXPECT_NE(leftButton->looks().color.text(), "#0000ffff");
  right->destroy();
  EXPECT_TRUE(left->hasKeys());
}

TEST_F(InputTest, WhoTakesAKeyGetsTheRestOfItAlone) {
  left->focus();
  hear(leftButton, &Widget::keyPressed, "pressed inside");
  hear(leftButton, &Widget::keyText, "text inside");
  hear(left, &Widget::keyPressed, "pressed");
  hear(left, &Widget::keyText, "text");
  type("a");
  EXPECT_THAT(takeHeard(), ElementsAre("pressed inside", "pressed", "text inside", "text"));
  // From here left consumes the key-down. leftButton is still the innermost widget with the keys,
  // but hears neither the press nor the text of this second letter.
  hear(left, &Widget::keyDown, "down", true);
  type("a");
  EXPECT_THAT(takeHeard(), ElementsAre("down", "pressed", "text"));
}

TEST_F(InputTest, TheNumberPadsEnterIsTheOtherUnlessSomebodyWantsIt) {
  left->focus();
  const auto bind = [&](const char* combo) {
    keyboard().bindKeyPress(
        nullptr, combo, [this, combo] { return heard.push_back(combo), true; }, *left);
  };
  bind("Enter");
  key(KeyNumpadEnter);
  EXPECT_THAT(takeHeard(), ElementsAre("Enter"));
  // Once the pad's key has a binding of its own, the plain Enter binding no longer stands in for
  // it, so there is one entry and not two.
  bind("Num+Enter");
  key(KeyNumpadEnter);
  EXPECT_THAT(takeHeard(), ElementsAre("Num+Enter"));
}

TEST_F(InputTest, TheKeysGoBackToWhoeverHadThem) {
  const Ref<Widget> first = load("UIWidget\n"), second = load("UIWidget\n");
  left->focus();
  first->focus();
  second->focus();
  // When second goes, the keys would return to first, which had them before. It is hidden by then,
  // so they go one step further back, to left.
  first->hide();
  second->destroy();
  EXPECT_TRUE(left->hasKeys());
}

/// A window as the game's dialogs are, and a line in which the player writes meanwhile.
class KeysOfWindowsTest : public InputTest {
 protected:
  // The line takes the focus before the dialog is loaded. Inside the dialog the ids left and right
  // name text fields, while the members of the same names remain the windows of the base fixture.
  // The dialog reaches from {0, 100} to {400, 400}.
  KeysOfWindowsTest() {
    load("UITextEdit\n  id: line\n  size: 200 20\n")->focus();
    window = load(R"(
UIWindow
  position: 0 100
  size: 400 300
  UITextEdit
    id: below
    position: 20 160
    size: 50 20
  UITextEdit
    id: right
    position: 200 118
    size: 50 20
  UITextEdit
    id: left
    position: 20 120
    size: 50 20
  UITextEdit
    editable: false
  UISearchField
    id: search
    position: 20 200
    size: 100 20
    UIWidget
      id: clearButton
)");
    connect(nullptr, static_cast<WindowWidget&>(*window).enterPressed, [this] { heard.push_back("enter"); });
    connect(nullptr, static_cast<WindowWidget&>(*window).escapePressed, [this] { heard.push_back("escape"); });
  }
  Ref<Widget> window;
};

TEST_F(KeysOfWindowsTest, TabFollowsTheReadingOrder) {
  window->focus();
  window->find("left").focus();
  std::vector<std::string> visited;
  // The order is left, right, below, search. right stands 2 pixels higher than left but counts as
  // the same row, so left comes first. After search it wraps around, Shift goes backwards, and the
  // field that is not editable and the clear button are passed over.
  for (const int modifiers : {0, 0, 0, 0, int{ShiftModifier}, int{ShiftModifier}}) {
    key(KeyTab, modifiers);
    visited.push_back(window->focusedChild()->id());
  }
  EXPECT_THAT(visited, ElementsAre("right", "below", "search", "left", "search", "below"));
}

TEST_F(KeysOfWindowsTest, EnterInASearchConfirmsNothing) {
  window->focus();
  window->find("search").focus();
  key(KeyEnter);
  EXPECT_THAT(takeHeard(), IsEmpty());
  window->find("left").focus();
  key(KeyEnter);
  EXPECT_THAT(takeHeard(), ElementsAre("enter"));
}

TEST_F(KeysOfWindowsTest, EscapeClosesWhatIsOpenInsideFirst) {
  window->focus();
  // While this binding is connected, it hears Escape in place of the dialog's own signal.
  // Disconnecting it gives the key back to the dialog.
  Ref<Slot> form = keyboard().bindEscape(
      nullptr, [this] { heard.push_back("form"); }, *window);
  key(KeyEscape);
  form->disconnect();
  key(KeyEscape);
  EXPECT_THAT(takeHeard(), ElementsAre("form", "escape"));
}

TEST_F(KeysOfWindowsTest, AWindowThatComesByItselfHasTheKeysUnlessHeIsWriting) {
  Widget& line = *root().childById("line");
  auto& dialog = static_cast<WindowWidget&>(*window);
  const struct {
    const char* what;
    const char* text;
    bool hasClicked, isQuestion, isPlaying, getsKeys;
  } cases[] = {
      {"nothing is written", "", false, false, true, true},
      {"a line is begun", "pay", false, false, true, false},
      {"he has clicked since he began it", "pay", true, false, true, true},
      {"a question while he plays", "", true, true, true, false},
      {"a question at any other time", "pay", false, true, false, true},
  };
  router.setMainView(*left);
  for (const auto& [what, text, hasClicked, isQuestion, isPlaying, getsKeys] : cases) {
    line.focus();
    line.setText(text);
    // A key makes the click of an earlier case no longer the latest thing he did. Shift does that
    // without writing into the line, whose text is part of the case.
    key(KeyShift);
    // The point lies outside all the windows, so the click changes no focus and counts just as
    // something done since the line was begun.
    if (hasClicked) clickAnew({700, 500});
    // left is the main view. Hiding it lets a question take the keys even from a begun line, as
    // the last case expects.
    left->setVisible(isPlaying);
    dialog.setQuestion(isQuestion);
    showOnTop(dialog);
    EXPECT_EQ(dialog.hasKeys(), getsKeys) << what;
  }
  left->show();
  // Until the test ends, the router behaves as inside a handler, so this opening counts as the
  // player's own doing.
  const InputRouter::InputScope byPlayer(router);
  showOnTop(dialog);
  EXPECT_TRUE(dialog.hasKeys());
}

TEST_F(KeysOfWindowsTest, WhoHearsAKeyGoDownHearsTheRestOfIt) {
  left->focus();
  hear(left, &Widget::keyDown, "down");
  hear(left, &Widget::keyPressed, "held");
  hear(left, &Widget::keyUp, "up");
  // left hears the key go down, then the window takes the keys in the middle of it. The repeat and
  // the release still belong to left.
  router.pressKey(KeyRight, 0);
  showOnTop(*window);
  router.repeatKey(KeyRight, 0, 500);
  router.releaseKey(KeyRight, 0);
  EXPECT_TRUE(window->hasKeys());
  EXPECT_THAT(takeHeard(), ElementsAre("down", "held", "up"));
  // This time the window has the keys as the key goes down. It closes before the release, which
  // then falls to left, without a "down" before it.
  router.pressKey(KeyRight, 0);
  window->hide();
  router.releaseKey(KeyRight, 0);
  EXPECT_THAT(takeHeard(), ElementsAre("up")) << "its window has closed";

  showOnTop(*window);
  router.pressKey(KeyRight, 0);
  window->hide();
  router.repeatKey(KeyRight, 0, 500);
  // left has heard a repeat after the window closed, so it also gets the release, although the
  // window has the keys again by then.
  showOnTop(*window);
  router.releaseKey(KeyRight, 0);
  EXPECT_THAT(takeHeard(), ElementsAre("held", "up")) << "so does who hears it later";

  leftButton->focus();
  router.pressKey(KeyRight, 0);
  // The innermost hearer disappears while the key is held, but left was among the hearers too and
  // still gets the release.
  leftButton->hide();
  showOnTop(*window);
  router.releaseKey(KeyRight, 0);
  EXPECT_THAT(takeHeard(), ElementsAre("down", "up")) << "what had the keys has gone, and its window is still there";
}

/// One that has come by itself while he plays.
class QuestionTest : public KeysOfWindowsTest {
 protected:
  QuestionTest() {
    router.setMainView(*left);
    keyboard().bindKeyPress(
        nullptr, "Down", [this] { return heard.push_back("down"), true; }, *window);
    static_cast<WindowWidget&>(*window).setQuestion(true);
    // The main view is visible and the player has not asked for this, so the keys stay in the
    // line. The tests below depend on that.
    showOnTop(*window);
  }
  /// What each of them does to the question.
  std::vector<std::string> press(std::initializer_list<int> keys) {
    // The log is not emptied first, so what a click has put there before comes out ahead of the
    // keys.
    for (const int pressed : keys) key(pressed);
    return takeHeard();
  }
  // Members are set up before the constructor's body runs, so the clock is already in place when
  // the question is shown.
  const HeldClock clock;
  Widget& line = *root().childById("line");
};

TEST_F(QuestionTest, AnswersAFreeEnterThoughTheKeysAreElsewhere) {
  passTime(500);
  EXPECT_THAT(press({KeyEnter, KeyDown, KeyEscape}), ElementsAre("enter", "down", "escape"));
  clickAnew({390, 390});
  EXPECT_TRUE(line.hasKeys()) << "a click on it has moved them";
  // With text in the line, Enter belongs to the line. Down and Escape are of no use to that text
  // and still go to the question.
  line.setText("pay");
  EXPECT_THAT(press({KeyEnter, KeyDown, KeyEscape}), ElementsAre("down", "escape"));
}

TEST_F(QuestionTest, LeavesEscapeToAnEmptyLineThatEndsWithIt) {
  passTime(500);
  // The handler stays connected for both halves. It gets Escape while the line is empty; once
  // "pay" stands there, the question hears the key first.
  hear(&line, &Widget::keyDown, "line ends", true);
  EXPECT_THAT(press({KeyEscape}), ElementsAre("line ends"));
  line.setText("pay");
  EXPECT_THAT(press({KeyEscape}), ElementsAre("escape"));
}

TEST_F(QuestionTest, IsDeafForHalfASecondWheneverItComesToTheTop) {
  hear(window.get(), &Widget::mousePressed, "press");
  const auto answer = [&] {
    clickAnew({390, 390});
    return press({KeyEnter, KeyEscape});
  };
  EXPECT_THAT(answer(), IsEmpty());
  passTime(500);
  EXPECT_THAT(answer(), ElementsAre("press", "enter", "escape"));
  // The closing of any window starts the wait anew, even of one as small as this. The keys are
  // refused again, while the press at {390, 390} still gets through.
  load("UIWindow\n  size: 10 10\n")->destroy();
  EXPECT_THAT(answer(), ElementsAre("press")) << "another window may have covered it";
}

TEST_F(InputTest, BindingsRunByTheirCombination) {
  auto bind = [&](const char* combo, std::string name, bool alone, bool answer) {
    keyboard().bindKeyDown(
        nullptr, combo,
        [this, name, answer] {
          heard.push_back(name);
          return answer;
        },
        *left, alone);
  };
  left->focus();
  // The three spellings mean one combination, and their bindings run in the order in which they
  // were made: false lets the second run, and its true stops the third.
  bind("ctrl+b", "first", false, false);
  bind("Control+B", "second", false, true);
  bind("Ctrl+B", "third", false, true);
  bind("W", "alone", true, true);
  bind("W", "plain", false, false);
  keyboard().bindKeyUp(
      nullptr, "W", [this] { heard.push_back("up"); }, *left, true);
  key('B', CtrlModifier | PrimaryModifier);
  EXPECT_THAT(takeHeard(), ElementsAre("first", "second"));
  key('W');
  // The true of "alone" does not keep "plain" from running, unlike between the two bindings of
  // Ctrl+B.
  EXPECT_THAT(takeHeard(), ElementsAre("alone", "plain", "up"));
  // Shift makes it another combination for the key-down bindings, but the key-up binding runs all
  // the same.
  key('W', ShiftModifier);
  EXPECT_THAT(takeHeard(), ElementsAre("up"));
  // One call removes both key-down bindings of W, however the letter is written, and leaves the
  // key-up one.
  keyboard().unbindKeyDown("w", *left);
  key('W');
  EXPECT_THAT(takeHeard(), ElementsAre("up"));
  EXPECT_THROW(bind("Nokey", "", false, false), std::runtime_error);
  EXPECT_TRUE(keyboard().isPrimaryModifierOnly(17) && keyboard().isPrimaryModifierOnly(16));
  EXPECT_FALSE(keyboard().isPrimaryModifierOnly(1) || keyboard().isPrimaryModifierOnly(20));
}

TEST_F(InputTest, ScriptsBindAndUnbindKeys) {
  ScriptHost::the().setGlobal("g_keyboard", Value(&keyboard()));
  const Value panel(left);
  auto compiled = ScriptHost::the().compile(R"(
    count = 0
    local function hear() count = count + 1 return true end
    g_keyboard.bindKeyPress('Ctrl+F', hear, panel)
    unbind = function() g_keyboard.unbindKeyPress('Ctrl+F', panel, hear) end)",
                                            "test", {"panel"});
  ASSERT_TRUE(compiled.function) << compiled.error;
  compiled.function->call({&panel, 1});
  left->focus();
  key('F', CtrlModifier);
  EXPECT_EQ(ScriptHost::the().global("count"), Value(1));
  ScriptHost::the().global("unbind").callable()->call({});
  key('F', CtrlModifier);
  EXPECT_EQ(ScriptHost::the().global("count"), Value(1));
  // Running the chunk again sets count back to 0 and binds a new function, so the 1 expected at
  // the end comes from a fresh call.
  compiled.function->call({&panel, 1});
  left->setField(Name("keyBindings"), panel);  // any name is free for scripts
  key('F', CtrlModifier);
  EXPECT_EQ(ScriptHost::the().global("count"), Value(1));
}

}  // namespace
}  // namespace qn
