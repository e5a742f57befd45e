#pragma once

#include <functional>
#include <map>

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Routes the window's mouse and key events: to the innermost widget under the pointer or with the focus, then bubbling
/// up until one returns true. Four things override this: a drag, a grab of the mouse, a grab of the keyboard, and a
/// modal lock of all input to one window.
///
/// A click means what lies under the pointer when the button goes down, with the modifiers held then; a drop, what lies
/// there when it goes up. The second press of a double click counts only on what got the first.
///
/// The widgets that hear a key go down also hear its repeats, its text and its release, wherever the focus is by then.
/// If one of them consumes the key-down, it alone hears the repeats and the text. Escape gives up a drag, and otherwise
/// goes to the topmost window first; but when that is a question, an empty line that has the keys hears it before. A
/// question that lies over the window with the keys also hears Enter, Up and Down first, unless the text that he writes
/// needs them. One that nobody can have read yet is passed over.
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
  /// Every key goes to this widget first, unless the player has turned to a window above it. A key-down that it answers
  /// with true is followed by no key-press and no text.
  void grabKeyboard(Widget& widget);
  void releaseKeyboard(Widget& widget);
  /// For the handler of a key-down: nobody hears the rest of that key.
  void endKey() { down_[keyDown_].taken = TakenKey{}; }

  /// Mouse and keys reach only this widget, what is inside it, and windows opened later. Locks nest; hiding, removing
  /// or destroying the widget ends its lock.
  void lockInput(Widget& widget);
  void unlockInput(Widget& widget);

  /// The widget on which a mouse button went down that is still held, or none.
  Widget* heldWidget() const;
  /// Where the mouse is, as the widgets know it.
  Point pointer() const { return pointer_; }
  Widget* draggedWidget() const { return dragged_.get(); }

  // For handlers.

  /// Whether a handler hears the player's mouse or keys now: what happens is his own doing.
  bool isInputHeard() const { return inputDepth_ > 0; }
  struct InputScope {
    explicit InputScope(InputRouter& router) : depth(router.inputDepth_) { ++depth; }
    ~InputScope() { --depth; }
    int& depth;
    CallStack stack;
  };
  /// Shift, Ctrl and Alt of the click that is being heard; at any other time those that are held.
  int modifiers() const;
  /// All that were held as the key went down that is being heard, also those that it does not use.
  int keyModifiers() const { return keyModifiers_; }
  /// Whether the press that is being heard is the second of a double click.
  bool isSecondPress() const { return isMouseHeard_ && isSecondPress_; }
  /// Whether the key-press that is being heard comes from a key that he goes on holding.
  bool isRepeatHeard() const { return isRepeatHeard_; }
  /// For what gives the next click another meaning, such as a crosshair: the second press of the double click that has
  /// begun it means nothing more; after a key, the next press is a first one.
  void changeMouseMeaning();
  /// This widget shows something else from now on, such as a row of a list: neither the release of a press nor the
  /// second press of a double click is meant for that.
  void reuse(const Widget& widget);

  /// Which of the held modifiers a key uses; the others are not told to anybody. Decided once, as the key goes down.
  /// Set by whoever knows what the combinations mean. A grabber of the keyboard hears all.
  std::function<int(int key, int modifiers)> usedModifiers;
  /// What the player watches while he acts, such as a map. While it is seen, a question that comes by itself leaves the
  /// keys where they are. Only there, a notch of the wheel that no widget takes counts as a key.
  void setMainView(Widget& view) { mainView_ = Weak<Widget>(&view); }
  bool isMainViewSeen() const { return mainView_ && mainView_->isVisible(); }
  /// Whether text stands in the field that has the keys.
  bool isLineBegun() const;
  /// Whether he has pressed no key since his last click: what opens now is what he has clicked for.
  bool isClickLatest() const { return isClickLatest_; }
  /// Whether this key writes into the field that has the keys, or works on the text that stands there.
  bool writesText(int key, int modifiers) const;

  /// The innermost visible widget at a point; itself on its empty part, none outside.
  static Widget* widgetAt(Widget& in, Point point, bool phantoms = false);
  /// All descendants there, topmost first; margins count with the flag.
  static std::vector<Widget*> widgetsAt(Widget& in, Point point, bool withMargins = false);
  /// Who has the keys.
  Widget* focusedWidget() const;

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
  /// Call when a window closes: it may have covered a question, which can be read only now.
  void noteClosedWindow();
  /// Releases any grab, drag, press or lock of a widget that is hidden or destroyed.
  void forget(Widget& widget);

 private:
  using Branch = std::vector<Ref<Widget>>;  // a widget and its ancestors, innermost first

  struct Press {
    MouseButton button = MouseButton::None;
    Point at;
    std::int64_t time = 0;
    int modifiers = 0;
    Weak<Widget> target;
    bool hasChangedMouse = false;
  };

  struct TakenKey {
    Weak<Widget> by = {};  // hears the rest of it, or nobody does
  };
  struct KeyState {
    std::vector<Weak<Widget>> hearing;  // the rest of it, the innermost first
    std::optional<TakenKey> taken;
    int heldModifiers = 0;  // as it went down
    int modifiers = 0;      // those of them that it uses
    int ticks = 0;          // of its last press
  };

  struct Lock {
    Weak<Widget> widget;
    std::vector<Weak<Widget>> blocked;  // windows that were open when it began
  };

  bool isReached(const Widget& widget) const;
  Widget* target(Point point) const;
  Branch branchOf(Widget* widget, bool evenDisabled) const;
  Widget* keyGrabber() const;
  /// For a key that is not down, such as that of a text from an input method: only these modifiers.
  KeyState stateOf(int key, int modifiers) const;
  /// Those who hear a key that goes down now.
  Branch hearersOf(int key, int modifiers) const;
  /// Those who hear what follows a key-down.
  Branch keyBranch(const KeyState& key) const;
  /// The topmost window over the one with the keys, if it hears this key first. Questions that nobody can have read yet
  /// are passed over.
  Widget* windowOverFocus(int key, int modifiers) const;
  bool offerKeyPress(int key, int ticks, const KeyState& state);
  Widget* hoveredWidget() const { return hovered_.empty() ? nullptr : hovered_[0].get(); }
  /// Bubbles an event along the branch; returns the widget that consumed it.
  template <class S, class Own, class... A>
  Widget* offer(const Branch& branch, S Widget::*signal, Own own, A... event);
  /// Whether the mouse's grabber, which is not in the branch, keeps the event to itself.
  template <class S, class Own, class... A>
  bool isGrabbed(const Branch& branch, S Widget::*signal, Own own, A... event);

  void hover(Widget* widget);
  /// False for the second press of a double click on anything but what got the first.
  bool notePress(Point point, MouseButton button, Widget* target);
  static bool takesPresses(const Widget* widget);
  bool isClickable(Widget& widget, Point point) const;
  /// What the pointer takes along that has gone down and moves on.
  Widget* draggable() const;
  /// The pointer has not gone far enough for a drag.
  bool isStillClick(Point point) const;
  void beginDrag(Point point);
  void endDrag(Point point);
  /// The player gives it up: nothing takes it, and he has not let go anywhere.
  void cancelDrag();
  void leaveDrag(const Ref<Widget>& dragged, Widget* receiver, Point point);

  Point pointer_{-1, -1}, pressedAt_;
  Weak<Widget> mouseGrabber_, keyboardGrabber_, focusedAtGrab_, dragged_, mainView_;
  std::vector<Weak<Widget>> hovered_;  // the innermost one, and what was around it when the pointer came
  Weak<Widget> active_;
  std::array<Weak<Widget>, 6> pressedOn_;               // by button: it hears the moves and the release
  std::array<std::optional<int>, 6> modifiersAtPress_;  // by button; none for a press that nobody has heard
  std::optional<int> clickModifiers_;                   // while the release of a click is being heard
  Press lastPress_;                                     // for a double click
  Weak<Widget> clicked_;
  bool isSecondPress_ = false, isClickDue_ = false, mayDrag_ = false, isMouseHeard_ = false, isRepeatHeard_ = false;
  bool isClickLatest_ = false;
  int inputDepth_ = 0;
  std::map<int, KeyState> down_;
  int keyDown_ = 0;  // the latest
  int keyModifiers_ = 0;
  std::vector<Lock> locks_;
};

}  // namespace qn
