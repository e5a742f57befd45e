#pragma once

#include <functional>
#include <map>

#include "engine/base/event_loop.h"
#include "engine/toolkit/hand.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Routes the window's mouse and key events: to the innermost widget under the pointer or with the focus, then bubbling
/// up until one returns true. Four things override this: a drag, a grab of the mouse, a grab of the keyboard, and a
/// modal lock of all input to one window.
///
/// Disabled widgets and their children get neither button nor wheel events, but are still hovered.
class InputRouter : public Object {
  OBJECT(InputRouter)
 public:
  static InputRouter& the();

  /// Every mouse event of the window goes to this widget first, until it is released or destroyed. Its descendants hear
  /// theirs before it; what its handlers answer with false goes on as if nothing were grabbed; what it has no handler
  /// for ends there.
  void grabMouse(Widget& widget);
  void releaseMouse(Widget& widget);
  Widget* mouseGrabber() const { return mouseGrabber_.get(); }
  /// Every key goes to this widget first. A key-down that it answers with true is followed by no key-press and no text.
  /// When another widget answers one with true, the rest of that key is heard by it alone.
  void grabKeyboard(Widget& widget);
  void releaseKeyboard(Widget& widget);
  /// For the handler of a key-down: nobody hears the rest of that key.
  void endKey() { down_[keyDown_].taken = TakenKey{}; }
  /// For the handler of a hotkey that leaves the key to others: the next step or click then ignores the Shift and Ctrl
  /// held for it.
  void noteHotkey();

  /// Mouse and keys reach only this widget, what is inside it, and windows opened later. Locks nest; hiding, removing
  /// or destroying the widget ends its lock.
  void lockInput(Widget& widget);
  void unlockInput(Widget& widget);

  /// The widget on which a mouse button went down that is still held, or none.
  Widget* heldWidget() const;
  /// Whether the press that is being heard is the second of a double click.
  bool isSecondPress() const { return isSecondPress_; }
  /// Shift, Ctrl and Alt as they are meant for this click or drop: also if let go a moment before the button, but not
  /// if held for a hotkey. At any other time those that are held.
  int modifiers() const;
  /// For what gives the next click another meaning, such as a crosshair. A double click that has begun it means nothing
  /// more; after a key, the next press is a first one.
  void changeMouseMeaning();
  /// Tells which of the held modifiers this key ignores, since they belong to something else, such as a click.
  /// `lately`: those that a hotkey or click has used in the last moment. Set by KeyWalking.
  std::function<int(int key, int modifiers, int lately)> findLeftOver;
  /// Those that belong to a click, now or in the last milliseconds.
  int clickModifiers(int ms) const;
  /// Whether the key makes the character walk or turn. Set by KeyWalking.
  std::function<bool(int key, int modifiers)> isStep;
  /// Whether the key-press that is being heard comes from a key that he goes on holding.
  bool isRepeatHeard() const { return isRepeatHeard_; }
  /// Whether what happens now is the player's own doing: a handler hears his mouse or keys.
  bool isInputHeard() const { return inputDepth_ > 0; }
  /// Where the mouse is, as the widgets know it.
  Point pointer() const { return pointer_; }
  /// For what opens at a point of which a handler hears: that may lie where the pressed window stands now, and not
  /// where the player has pressed.
  Point asSeen(Point point) const { return point == pointer_ + aimOffset_ ? pointer_ : point; }
  Widget* draggedWidget() const { return dragged_.get(); }
  /// A notch of the wheel that no widget takes counts as a key; from now on only while the pointer is on this widget.
  /// Anywhere else the player has just scrolled a list to its end.
  void setWheelKeyArea(Widget& area) { wheelKeyArea_ = Weak<Widget>(&area); }
  /// Of two quick presses in this list, the second may be meant for another entry, which has moved up.
  void takeQuickPresses(Widget& list) { quickLists_.emplace_back(&list); }
  /// This row of a list shows something else from now on: neither the release of a press nor the second press of a
  /// double click is meant for that.
  void reuse(const Widget& row);
  /// The window has moved under the player's hand without his doing: the release of a press in it is heard there.
  void carry(const Widget& window, Point by);
  /// Whether the player uses the keys where they go now: he holds one, presses one after the other, or writes. What
  /// opens by itself then leaves them to him.
  bool isUsingKeys() const;
  /// The window gets the keys once, as soon as he pauses, unless he clicks elsewhere before.
  void focusWhenResting(Widget& window);
  /// The same for a question that needs an answer; it gets them again when he has turned away from it.
  void askForKeys(Widget& question);
  /// Gives them at once to the highest of these, when the window that had them has gone by itself. False when there is
  /// none.
  bool focusWaiting();
  /// Runs while widgets hear of something that the player has done: windows that open now get the keys. It lays out at
  /// its beginning and end, so that a widget which moves while isInputHeard() was moved by this input.
  struct InputScope {
    explicit InputScope(InputRouter& router);
    ~InputScope();
    int& depth;
    CallStack stack;
  };
  /// Whether he has typed a moment ago, and not into this window: then its Enter is not meant for it.
  bool isTypingOutside(const Widget& window) const;
  /// Whether this key writes into the field that has the keys, or works on the text that stands there.
  bool writesText(int key, int modifiers) const;

  /// The innermost visible widget at a point; itself on its empty part, none outside.
  static Widget* widgetAt(Widget& in, Point point, bool phantoms = false);
  /// All descendants there, topmost first; margins count with the flag.
  static std::vector<Widget*> widgetsAt(Widget& in, Point point, bool withMargins = false);

  // What the window reports, in the order in which it happens. True: a widget has consumed it.

  bool pressMouse(Point point, MouseButton button);
  bool releaseMouse(Point point, MouseButton button);
  void moveMouse(Point point);
  bool turnWheel(Point point, MouseWheel direction);
  void pressKey(int key, int modifiers);  // once, as it goes down
  void releaseKey(int key, int modifiers);
  void repeatKey(int key, int modifiers, int ticks);  // at the press and at each repeat
  void typeText(const std::string& text);

  /// As a widget's own signal, which comes after it, but what a layout or a script assigns there replaces nothing here.
  Signal<"onHoverChange", Widget&, bool> hoverChanged;

  /// Widgets may have moved under a pointer that rests.
  void updateHover();
  /// Call when the focus has moved, or a widget on the focus chain was hidden.
  void updateActive();
  /// Releases any grab, drag, press or lock of a widget that is hidden or destroyed.
  void forget(Widget& widget);

 private:
  using Branch = std::vector<Ref<Widget>>;  // a widget and its ancestors, innermost first

  struct Press {
    MouseButton button = MouseButton::None;
    Point at;
    std::int64_t time = 0;
    int modifiers = 0;
    Weak<Widget> target, list;
    bool hasChangedMouse = false;
  };

  struct TakenKey {
    Weak<Widget> by = {};  // hears the rest of it, or nobody does
  };
  struct KeyState {
    std::optional<TakenKey> taken;
    int ticks = 0;         // of its last press
    int leftOver = 0;      // held modifiers that this key ignores
    bool isInUse = false;  // what opens by itself meanwhile leaves him the keys
  };

  struct Lock {
    Weak<Widget> widget;
    std::vector<Weak<Widget>> blocked;  // windows that were open when it began
    Weak<Widget> line;                  // the one that was being written then: it keeps the keys
  };

  bool isReached(const Widget& widget) const;
  Widget* target(Point point) const;
  Branch branchOf(Widget* widget, bool evenDisabled) const;
  /// Who has the keys in it.
  static Widget* innermost(Widget* widget);
  /// Where the keys go first.
  Widget* focusedWidget() const;
  /// The child of the root that it stands in.
  static const Widget* windowOf(const Widget& widget);
  /// None while a message that has come up over it has the keys.
  Widget* keyGrabber() const;
  /// Of one that is not down, nothing: an input method may give text without a key.
  KeyState stateOf(int key) const;
  /// Those who hear what follows a key-down.
  Branch keyBranch(const KeyState& key) const;
  struct Waiting {
    Weak<Widget> window;
    bool isQuestion = false;
    std::int64_t from = 0;  // not before this time
  };
  void wait(Waiting window);
  void serveWaiting();
  Waiting* highestWaiting();
  /// In the field that has the keys, as the latest that he has done.
  bool isWriting() const;
  /// By a click; into this field, or none.
  void turnTo(Widget* field);
  void noteKey(int key, int modifiers);
  void noteUse(int key, Widget* taker);
  void noteText(Widget* taker);
  void beginWriting(Widget& field);
  void noteFocus();
  /// The topmost one that lies over the one with the keys: Escape closes it first.
  Widget* windowOverFocus() const;
  /// What he does next has nothing to do with his text.
  void endWriting();
  Widget* offerKeyPress(int key, int modifiers, int ticks, const KeyState& before);
  Widget* hoveredWidget() const { return hovered_.empty() ? nullptr : hovered_[0].get(); }
  /// Bubbles an event along the branch; returns the widget that consumed it.
  template <class S, class Own, class... A>
  Widget* offer(const Branch& branch, S Widget::*signal, Own own, A... event);
  /// Whether the mouse's grabber, which is not in the branch, keeps the event to itself.
  template <class S, class Own, class... A>
  bool isGrabbed(const Branch& branch, S Widget::*signal, Own own, A... event);

  void hover(Widget* widget);
  /// Where the player's point lies now (see hand.h).
  static std::optional<Point> aimedPoint(Point point, ShiftingContainer::Hand hand);
  bool isPressMeant(Point point, MouseButton button, Widget* target);
  bool isClickable(Widget& widget, Point point) const;
  /// What the pointer takes along that has gone down and moves on.
  Widget* draggable() const;
  /// It is still in its place.
  bool isStillClick(Point point) const;
  void beginDrag(Point point);
  void endDrag(Point point);
  /// The player gives it up: nothing takes it, and he has not let go anywhere.
  void cancelDrag();
  void leaveDrag(const Ref<Widget>& dragged, Widget* receiver, Point point);

  Point pointer_{-1, -1}, pressedAt_;
  Point aimOffset_;       // while a button is down, added to the pointer: the pressed window has moved (see aimedPoint)
  Weak<Widget> aimedAt_;  // what he has pressed there
  Weak<Widget> mouseGrabber_, keyboardGrabber_, focusedAtGrab_, dragged_, wheelKeyArea_;
  std::vector<Weak<Widget>> hovered_;  // the innermost one, and what was around it when the pointer came
  Weak<Widget> active_;
  std::array<Weak<Widget>, 6> pressedOn_;  // by button: it hears the moves and the release
  struct PressedWith {
    int meant, down;  // without those of the last hotkey, and all
    std::int64_t time;
  };
  std::array<std::optional<PressedWith>, 6> pressedWith_;  // by button; none for a press that nobody has heard
  int releasedWith_ = 0;                                   // while isReleaseHeard_
  struct Modifiers {
    int keys = 0;
    std::int64_t time = 0;
    int within(int ms) const;
  };
  /// Shift and Ctrl while they belong to a hotkey: it is still down, or went up a moment ago.
  int hotkeysModifiers() const;
  struct Hotkey : Modifiers {
    int key = 0;
  };
  Hotkey hotkey_;           // the last one
  Modifiers click_;         // held at the last click
  int downSinceClick_ = 0;  // modifiers
  Modifiers released_;      // the last that has gone up
  Modifiers pressed_;       // the last that has gone down
  Press lastPress_;         // for a double click
  Weak<Widget> clicked_;
  bool isSecondPress_ = false, isClickDue_ = false, mayDrag_ = false, isMouseHeard_ = false, isReleaseHeard_ = false;
  int inputDepth_ = 0;
  std::map<int, KeyState> down_;
  int keyDown_ = 0;  // the latest
  bool isRepeatHeard_ = false;
  std::int64_t keyTime_ = 0, clickTime_ = 0;  // of the latest
  bool isKeyRun_ = false;                     // that key has soon followed another
  Weak<Widget> typedInto_;                    // or clicked into, to write there
  std::int64_t writesUntil_ = 0;              // though nothing stands there yet
  bool hasBegunField_ = false;                // by the latest key or click
  Weak<Widget> filledField_;                  // that had the keys, and a text, when that key went down
  std::int64_t callsUntil_ = 0;               // what opens meanwhile he has called, by a click or a shortcut
  std::vector<Waiting> waiting_;              // for the keys
  Ref<Event> untilRest_;
  std::vector<Lock> locks_;
  std::vector<Weak<Widget>> quickLists_;
};

}  // namespace qn
