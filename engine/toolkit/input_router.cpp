/*
 * Takes mouse, wheel, key and text events and decides which widgets hear them. Mouse functions
 * find the widget under the pointer and offer the event along its branch, innermost first, until
 * one takes it; keys start at the focus or at a window above it. What a press leaves behind
 * (widget, place, modifiers, possible click or drag) gives later moves and releases their meaning,
 * so the order press, move, release matters. Locks work through isReached(), which targets,
 * branches and drops all consult. Widgets are remembered by weak references, since a handler may
 * end the one being told.
 */
#include "engine/toolkit/input_router.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/scoped_flag.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/drag_source.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

constexpr int kDoubleClickMs = 500;
// In pixels, for two uses: two presses farther apart are separate ones, and a pointer that strays
// farther from the last press makes moveMouse() forget it.
constexpr int kDoubleClickReach = 4;
constexpr int kDragReach = 6;  // pixels that the pointer may move before a click becomes a drag

// The widget itself counts as well as what lies in it; an empty reference is in nothing.
bool isIn(const Weak<Widget>& inner, const Widget& widget) {
  return inner && (inner.get() == &widget || inner->isInside(&widget));
}

/// Who does not tell the keyboard's Enter keys apart knows KeyEnter alone: it stands for one that nobody has taken.
template <class F>
bool offerEnterKeys(int key, F offer) {
  // Another Enter key is offered as itself first and then, if nobody took it, as KeyEnter;
  // KeyEnter itself is offered just once.
  return offer(key) || (isEnter(key) && key != KeyEnter && offer(int{KeyEnter}));
}

/// The side buttons are keys, wherever the pointer is.
bool isHotkey(MouseButton button) { return button == MouseButton::Fourth || button == MouseButton::Fifth; }

// Keeps the index within 0 to 5 for the arrays kept per button: a button with the value 7 shares
// slot 5.
std::size_t indexOf(MouseButton button) { return std::min<std::size_t>(static_cast<std::size_t>(button), 5); }

}  // namespace

Class& InputRouter::type() {
  static Class c = Class::of<InputRouter>("InputRouter", Object::type());
  return c;
}

InputRouter& InputRouter::the() {
  static Ref<InputRouter> router = make<InputRouter>();
  return *router;
}

// Overrides

void InputRouter::grabMouse(Widget& widget) { mouseGrabber_ = Weak<Widget>(&widget); }
// Only the present grabber can let go. A widget whose grab has passed to another must not end that
// one's.
void InputRouter::releaseMouse(Widget& widget) {
  if (mouseGrabber_.get() == &widget) mouseGrabber_ = {};
}
// The window focused now is remembered, because keyGrabber() treats a window focused later, and
// lying higher, as covering the grabber.
void InputRouter::grabKeyboard(Widget& widget) {
  keyboardGrabber_ = Weak<Widget>(&widget);
  focusedAtGrab_ = Weak<Widget>(root().focusedChild_);
}
void InputRouter::releaseKeyboard(Widget& widget) {
  if (keyboardGrabber_.get() == &widget) keyboardGrabber_ = {};
}

// Blocks the windows shown at this moment, not those to come: a dialog opened during the lock can
// still be used. The holder's own window may be on the list, which is why isReached() looks for
// the holder first.
void InputRouter::lockInput(Widget& widget) {
  Lock lock{Weak<Widget>(&widget), {}};
  for (const Ref<Widget>& window : root().children())
    if (window->isShown()) lock.blocked.emplace_back(window);
  locks_.push_back(std::move(lock));
  // A TakenKey without a widget means taken by nobody: keyBranch() then gives an empty branch, and
  // offerKeyPress() passes over the grabber.
  for (auto& [key, state] : down_) state.taken = TakenKey{};  // nobody hears more of it than its release
  updateHover();
}

// Locks may end in any order. If one widget holds several, the newest goes: of the locks A, B, A,
// unlocking A leaves A, B.
void InputRouter::unlockInput(Widget& widget) {
  auto found =
      std::ranges::find(locks_.rbegin(), locks_.rend(), &widget, [](const Lock& lock) { return lock.widget.get(); });
  // The base of a reverse iterator lies one place behind its element, so the step forward comes
  // first to erase the lock that was found.
  if (found != locks_.rend()) locks_.erase(std::next(found).base());
  updateHover();
}

// Only the newest lock counts. The loop ends below the root with `window` as the outermost widget
// around this one; the root itself has none and so is out of reach during a lock.
bool InputRouter::isReached(const Widget& widget) const {
  if (locks_.empty()) return true;
  const Lock& lock = locks_.back();
  const Widget* holder = lock.widget.get();
  const Widget* window = nullptr;
  for (const Widget* w = &widget; w->parent(); w = w->parent()) {
    if (w == holder) return true;
    window = w;
  }
  return window &&
         std::ranges::none_of(lock.blocked, [&](const Weak<Widget>& blocked) { return blocked.get() == window; });
}

// Drops what the router remembers of a widget and its contents. Grabs and a running drag end only
// if the widget itself is ending; otherwise they survive the call.
void InputRouter::forget(Widget& widget) {
  const auto isInside = [&](const Weak<Widget>& other) { return isIn(other, widget); };
  // Each slot is emptied before the state changes, so that nothing set off by that change still
  // finds the widget held.
  for (Weak<Widget>& pressed : pressedOn_)
    if (isInside(pressed)) std::exchange(pressed, {})->setState(StatePressed, false);
  if (isInside(hoveredWidget())) hover(nullptr);
  // A lock whose holder is gone would go on blocking windows with nobody left to unlock them.
  std::erase_if(locks_, [&](const Lock& lock) { return !lock.widget || isInside(lock.widget); });
  for (Lock& lock : locks_)  // shown again, it is a window opened later
    std::erase_if(lock.blocked, [&](const Weak<Widget>& window) { return !window || window.get() == &widget; });
  if (!widget.isEnding_) return;
  if (isInside(mouseGrabber_)) mouseGrabber_ = {};
  if (isInside(keyboardGrabber_)) keyboardGrabber_ = {};
  if (isInside(dragged_)) dragged_ = {};
}

void InputRouter::noteClosedWindow() {
  for (const Ref<Widget>& window : root().children_)
    if (auto* dialog = dynamic_cast<WindowWidget*>(window.get())) dialog->ignoreKeysForNow();
}

// For a widget that now stands for something else. With the last target emptied, a quick second
// press on the same spot no longer matches in notePress() and is swallowed, unless the widget
// hears every press; nor can it make a double click.
void InputRouter::reuse(const Widget& widget) {
  for (Weak<Widget>& pressed : pressedOn_)
    if (isIn(pressed, widget)) std::exchange(pressed, {})->setState(StatePressed, false);
  for (Weak<Widget>* meant : {&lastPress_.target, &clicked_})
    if (isIn(*meant, widget)) *meant = {};
}

// Finding widgets

Widget* InputRouter::widgetAt(Widget& in, Point point, bool phantoms) {
  // Depth first, last child first, so the child in front wins. The search works in the coordinates
  // of `point`: each child's box is moved by its parent's place less the scroll offset, so in a
  // parent at x 100 scrolled by 30, a child at 50 lies at 120.
  if (!in.isVisible()) return nullptr;
  auto search = [&](auto& search, Widget& widget, const Rect& place) -> Widget* {
    // A page element's children may overflow it.
    const bool isHit = place.contains(point), isInPage = widget.element_ && widget.parent_ && widget.parent_->element_;
    if (!isHit && (!isInPage || &widget == &in)) return nullptr;
    if (!widget.form_.clipping || LayoutPass::inside(widget).moved(place.position()).contains(point)) {
      const Point origin = place.position() - widget.form_.virtualOffset;
      for (auto child = widget.children_.rbegin(); child != widget.children_.rend(); ++child)
        if ((*child)->form_.shown && !(*child)->looks().concealed)
          if (Widget* found = search(search, **child, (*child)->box_.moved(origin))) return found;
    }
    // A null result sends the caller's loop on to the next sibling behind. A phantom is thus
    // passed through, though its children can still be found, while the widget where the search
    // began counts even as a phantom.
    return !isHit || (widget.form_.phantom && !phantoms && &widget != &in) ? nullptr : &widget;
  };
  return search(search, in, in.rect());
}

// All the widgets at the point rather than the first: children stand before their parent and front
// ones before those behind. Phantoms are included, `in` itself is not. Children of an unclipped
// widget are searched even where the point misses it.
std::vector<Widget*> InputRouter::widgetsAt(Widget& in, Point point, bool withMargins) {
  std::vector<Widget*> found;
  auto search = [&](auto& search, Widget& widget, Point origin) -> void {
    for (auto at = widget.children_.rbegin(); at != widget.children_.rend(); ++at) {
      Widget& child = **at;
      const Rect place = child.box_.moved(origin);
      if (!child.form_.shown) continue;
      if (child.form_.clipping && !place.contains(point) && !withMargins) continue;
      search(search, child, place.position() - child.form_.virtualOffset);
      if ((withMargins ? child.marginRect() : place).contains(point)) found.push_back(&child);
    }
  };
  if (in.isVisible()) search(search, in, in.rect().position() - in.form_.virtualOffset);
  return found;
}

// A widget out of reach yields null, not the next one behind it: a blocked window still covers
// what it covers.
Widget* InputRouter::target(Point point) const {
  Widget* widget = widgetAt(root(), point);
  return widget && isReached(*widget) ? widget : nullptr;
}

// From the widget outwards, ending where a lock cuts it off. The references keep every member
// alive while handlers run. A disabled widget throws away what was gathered inside it: for a
// button in a disabled panel in a window, the branch is the window and the root.
InputRouter::Branch InputRouter::branchOf(Widget* widget, bool evenDisabled) const {
  Branch branch;
  for (; widget && isReached(*widget); widget = widget->parent_) {
    // What is inside a disabled widget is disabled too.
    if (!evenDisabled && !widget->isEnabled())
      branch.clear();
    else
      branch.emplace_back(widget);
  }
  return branch;
}

// Follows the focused children down and stops above a hidden one, so the result is the widget
// itself at the least.
static Widget* innermost(Widget* widget) {
  while (widget->focusedChild() && widget->focusedChild()->isShown()) widget = widget->focusedChild();
  return widget;
}

// Never null, as the root is the last resort. Only a lock makes a widget unreachable, so locks_
// cannot be empty when its last entry is read.
Widget* InputRouter::focusedWidget() const {
  Widget* widget = innermost(&root());
  // The keys of a locked window come to it wherever the focus is.
  if (!isReached(*widget))
    if (Widget* holder = locks_.back().widget.get()) widget = innermost(holder);
  return widget;
}

void InputRouter::updateActive() {
  Widget *now = focusedWidget(), *before = active_.get();
  if (now == before) return;
  active_ = Weak<Widget>(now);
  if (before) before->setState(StateActive, false);
  now->setState(StateActive, true);
  TextEdit *left = enclosing<TextEdit>(before), *entered = enclosing<TextEdit>(now);
  // Focus that moves between parts of the same text field changes only StateActive; the field
  // itself stays active.
  if (left == entered) return;
  if (left) left->changeActive(false);
  if (entered) entered->changeActive(true);
}

template <class S, class Own, class... A>
Widget* InputRouter::offer(const Branch& branch, S Widget::*signal, Own own, A... event) {
  // Returns the widget that took the event, or null. The branch was built before the first handler
  // ran, so members destroyed since then are skipped.
  const Widget* grabber = mouseGrabber_.get();
  for (const Ref<Widget>& widget : branch) {
    if (widget->isDestroyed()) continue;
    // The flag is shared by all widgets, so it is cleared before each call to speak for this one
    // alone.
    Widget::isUnheard_ = false;
    if (widget->tell((*widget).*signal, own, event...)) return widget.get();
    // The mouse's grabber also ends the event's way without having taken it, if the call left the
    // flag set and nothing is connected to its signal.
    if (widget.get() == grabber && Widget::isUnheard_ && ((*widget).*signal).isEmpty()) return widget.get();
  }
  return nullptr;
}

template <class S, class Own, class... A>
bool InputRouter::isGrabbed(const Branch& branch, S Widget::*signal, Own own, A... event) {
  // A grabber outside the branch is asked before it. One within the branch is left to offer(), or
  // it would hear the same event twice.
  const Ref<Widget> grabber = mouseGrabber_.get();
  return grabber && std::ranges::find(branch, grabber) == branch.end() && offer({grabber}, signal, own, event...);
}

// Mouse

void InputRouter::hover(Widget* widget) {
  Widget* before = hoveredWidget();
  if (before == widget) return;
  CallStack stack;
  const auto tell = [this](Widget& widget, bool isHovered) {
    hoverChanged(widget, isHovered);
    widget.tell(widget.hoverChanged, &Widget::onHoverChange, isHovered);
  };
  // The whole branch is hovered, not just its innermost widget. When the pointer goes from one
  // button to another in the same panel, the panel is in both branches and keeps StateHover.
  std::vector<Weak<Widget>> now;
  for (Widget* w = widget; w; w = w->parent_) now.emplace_back(w);
  for (const Weak<Widget>& left : std::exchange(hovered_, now))
    if (left && std::ranges::find(now, left.get(), &Weak<Widget>::get) == now.end()) left->setState(StateHover, false);
  if (before) tell(*before, false);
  if (hoveredWidget() != widget) return;  // a handler has changed the scene
  for (Widget* w = widget; w; w = w->parent_) w->setState(StateHover, true);
  if (widget) tell(*widget, true);
}

void InputRouter::updateHover() { hover(target(pointer_)); }

// With several buttons down, the widget held by the one with the lowest index.
Widget* InputRouter::heldWidget() const {
  for (const Weak<Widget>& pressed : pressedOn_)
    if (pressed) return pressed.get();
  return nullptr;
}

// Tells whether the press is meant for what it hits. A second press with the same button and
// modifiers, within 500 ms and 4 pixels, must hit the same target as the first: if that closed a
// window, a press 200 ms later on what lay behind is refused. After 501 ms it would be a new first
// press.
bool InputRouter::notePress(Point point, MouseButton button, Widget* target) {
  // The new press is stored even if it is refused, so a third quick one on the same target is
  // compared with it and accepted.
  const Press last =
      std::exchange(lastPress_, {button, point, clockMillis(), Window::the().modifiers(), Weak<Widget>(target)});
  isSecondPress_ = last.button == button && last.modifiers == lastPress_.modifiers &&
                   lastPress_.time - last.time <= kDoubleClickMs && distance(point, last.at) <= kDoubleClickReach;
  if (isSecondPress_ && target && target->hearsEveryPress()) isSecondPress_ = false;
  if (!isSecondPress_) clicked_ = {};
  return !isSecondPress_ || (!last.hasChangedMouse && last.target.get() == target);
}

// While a release is handled these are the modifiers of its press, so a Ctrl+click stays one if
// Ctrl is let go before the button.
int InputRouter::modifiers() const { return clickModifiers_.value_or(Window::the().modifiers()); }

// Called from within a press or release, it marks that press so that a quick second one is
// swallowed. Called at another time, it forgets the last press, and the next one counts as a
// first.
void InputRouter::changeMouseMeaning() {
  if (isMouseHeard_)
    lastPress_.hasChangedMouse = true;
  else
    lastPress_ = {};
}

// One widget on the way to the root that refuses is enough. Null, for no target, passes.
bool InputRouter::takesPresses(const Widget* widget) {
  for (; widget; widget = widget->parent_)
    if (!widget->takesPresses()) return false;
  return true;
}

bool InputRouter::pressMouse(Point point, MouseButton button) {
  if (isHotkey(button)) return false;
  const InputScope scope(*this);
  const ScopedFlag hearing(isMouseHeard_);
  isClickLatest_ = true;
  pointer_ = point;
  updateHover();
  const bool isLeft = button == MouseButton::Left;
  if (isLeft) isClickDue_ = mayDrag_ = false;
  // Filled again only once the press is accepted. releaseMouse() reads an empty entry as a press
  // that nobody heard.
  modifiersAtPress_[indexOf(button)].reset();
  Widget* const target = this->target(point);
  if (!notePress(point, button, target) || !takesPresses(target)) return true;
  modifiersAtPress_[indexOf(button)] = Window::the().modifiers();
  if (isLeft) pressedAt_ = point;
  // Taken out here, so that a double click uses up the click before it and a third press cannot
  // make another.
  const Weak<Widget> clicked = std::exchange(clicked_, {});
  Branch branch = branchOf(target, false);
  if (isGrabbed(branch, &Widget::mousePressed, &Widget::onMousePress, point, button)) return true;
  if (branch.empty()) return false;

  const Ref<Widget> widget = branch[0];
  // A double click that is taken returns before the press is noted, so its release is no click and
  // no drag can begin from it.
  if (isLeft && clicked.get() == widget.get() && offer(branch, &Widget::doubleClicked, &Widget::onDoubleClick, point))
    return true;

  if (!widget->isDestroyed()) {
    // Noted before the handlers run, because moves, drags and the release all go by this entry.
    pressedOn_[indexOf(button)] = Weak<Widget>(widget);
    widget->setState(StatePressed, true);
    // The nearest focusable widget outwards gets the focus, the root excepted, before the press
    // itself is offered.
    auto focusable =
        std::ranges::find_if(branch, [](const Ref<Widget>& w) { return w->form_.focusable && w->parent_; });
    if (focusable != branch.end()) (*focusable)->focus(FocusReason::Mouse);
  }
  const Widget* consumer = offer(branch, &Widget::mousePressed, &Widget::onMousePress, point, button);
  if (isLeft) {
    mayDrag_ = true;
    // A widget that consumes the press has acted on it already, and the release is no click. A window around it that
    // does so has only come to the front.
    isClickDue_ = consumer != widget.get();
  }
  return consumer;
}

/// Only the widget that got the press hears the release, and the mouse's grabber. Nobody hears that of a press which
/// was not meant.
bool InputRouter::releaseMouse(Point point, MouseButton button) {
  if (isHotkey(button)) return false;
  const InputScope scope(*this);
  const ScopedFlag hearing(isMouseHeard_);
  pointer_ = point;
  // Taken out at once, so a second release without a press between them is ignored.
  const std::optional<int> pressedWith = std::exchange(modifiersAtPress_[indexOf(button)], std::nullopt);
  if (!pressedWith) return true;
  const bool isLeft = button == MouseButton::Left;
  // A click goes by the modifiers at its press, but a drop by those held now.
  const ScopedValue meant(clickModifiers_, dragged_ ? std::nullopt : pressedWith);
  // While a drag source still regards the movement as a click, its release is told at the place of
  // the press: pressed at (100, 100) and let go at (103, 102), it arrives as (100, 100).
  const Point place = isLeft && mayDrag_ && isStillClick(point) ? pressedAt_ : point;
  const Ref<Widget> widget = pressedOn_[indexOf(button)].get();
  const Branch branch = branchOf(widget.get(), false);
  const bool isConsumed = isGrabbed(branch, &Widget::mouseReleased, &Widget::onMouseRelease, place, button) ||
                          offer(branch, &Widget::mouseReleased, &Widget::onMouseRelease, place, button);
  pressedOn_[indexOf(button)] = {};
  // Another button may still hold the same widget, which then stays pressed until the last one is
  // up.
  if (widget && std::ranges::find(pressedOn_, widget.get(), &Weak<Widget>::get) == pressedOn_.end())
    widget->setState(StatePressed, false);
  if (!isLeft) return isConsumed;

  mayDrag_ = false;
  if (dragged_) {
    endDrag(point);
  } else if (std::exchange(isClickDue_, false) && widget && !widget->isDestroyed() && isClickable(*widget, place)) {
    // Set before the click is told, so that a handler which calls reuse() can clear it again.
    clicked_ = Weak<Widget>(widget);
    widget->click(place);
  }
  updateHover();
  return isConsumed;
}

// Asked after the release handlers, which may have hidden, moved, disabled or locked out the
// widget. The branch starts with the widget only if it is enabled and in reach.
bool InputRouter::isClickable(Widget& widget, Point point) const {
  if (!widget.isVisible() || !widget.containsPoint(point)) return false;
  const Branch branch = branchOf(&widget, false);
  return !branch.empty() && branch[0].get() == &widget;
}

void InputRouter::moveMouse(Point point) {
  if (distance(point, lastPress_.at) > kDoubleClickReach) lastPress_ = {};
  // The pointer stands still, but the widgets below it may have moved.
  if (point == pointer_) return updateHover();
  const InputScope scope(*this);
  // (-1, -1) stands for a place not known yet; the first move from there has no distance.
  const Point moved = pointer_ == Point{-1, -1} ? Point() : point - pointer_;
  pointer_ = point;
  updateHover();
  if (const Ref<Widget> dragged = dragged_.get()) dragged->tell(dragged->dragMoved, &Widget::onDragMove, point, moved);

  Widget* held = heldWidget();
  // While a button is down, its widget gets the moves even when the pointer has left it. Moves
  // reach disabled widgets too, unlike presses.
  Branch branch = branchOf(held ? held : target(point), true);
  // The root hears every move, whoever consumes it.
  const Ref<Widget> top(&root());
  // Taken out of the branch because it is told separately below and would otherwise hear a move
  // twice.
  std::erase(branch, top);
  const bool isConsumed = isGrabbed(branch, &Widget::mouseMoved, &Widget::onMouseMove, point, moved) ||
                          offer(branch, &Widget::mouseMoved, &Widget::onMouseMove, point, moved);
  top->tell(top->mouseMoved, &Widget::onMouseMove, point, moved);
  // From a press at (100, 100), a move to (103, 100) does nothing yet and one to (106, 100) begins
  // the drag, unless a handler takes the move or a drag source still calls it a click.
  if (!isConsumed && mayDrag_ && distance(point, pressedAt_) >= kDragReach && !isStillClick(point)) beginDrag(point);
}

bool InputRouter::turnWheel(Point point, MouseWheel direction) {
  const InputScope scope(*this);
  pointer_ = point;
  lastPress_ = {};  // what he presses next is what he has scrolled to
  const Branch branch = branchOf(target(point), false);
  const bool isConsumed = isGrabbed(branch, &Widget::mouseWheeled, &Widget::onMouseWheel, point, direction) ||
                          offer(branch, &Widget::mouseWheeled, &Widget::onMouseWheel, point, direction);
  // Scrolling may have brought another widget under the resting pointer.
  updateHover();
  // Whoever grabs the keys may wait for one to be chosen, wherever the pointer is.
  return isConsumed || (mainView_ && !mainView_->isHovered() && !keyGrabber());
}

// Drags

Widget* InputRouter::draggable() const {
  // The nearest draggable widget from the pressed one outwards. Being draggable is checked first,
  // so a draggable widget with click handlers can still be dragged.
  for (const Ref<Widget>& widget : branchOf(pressedOn_[indexOf(MouseButton::Left)].get(), false)) {
    if (widget->form_.draggable) return widget.get();
    // A hand that slips on a button or a row must not drag the window behind it.
    if (!widget->clicked.isEmpty() || !widget->mouseReleased.isEmpty()) break;
  }
  return nullptr;
}

// Only a DragSource can say yes; for other widgets the distance alone decides.
bool InputRouter::isStillClick(Point point) const {
  Widget* widget = draggable();
  const auto* source = dynamic_cast<const DragSource*>(widget);
  return source && source->clickArea(pressedAt_).contains(point);
}

void InputRouter::beginDrag(Point point) {
  // One attempt for each press: if the widget refuses, later moves do not ask again, and the
  // release can still be a click.
  mayDrag_ = false;
  const Ref<Widget> widget = draggable();
  if (!widget) return;
  dragged_ = Weak<Widget>(widget);
  widget->setState(StateDragging, true);
  if (!widget->tell(widget->dragEntered, &Widget::onDragEnter, pressedAt_)) {
    widget->setState(StateDragging, false);
    dragged_ = {};
    return;
  }
  isClickDue_ = false;
  // The handler of dragEntered may already have ended the drag or the widget.
  if (const Ref<Widget> dragged = dragged_.get())
    dragged->tell(dragged->dragMoved, &Widget::onDragMove, point, point - pressedAt_);
  // What the pointer has reached already learns that something is dragged over it.
  if (hoveredWidget() == pressedOn_[indexOf(MouseButton::Left)].get()) return;
  // Leaving and entering anew makes the widget under the pointer hear of the hover again, now with
  // dragged_ set.
  hover(nullptr);
  updateHover();
}

// Offers what is dragged to everything under the pointer, innermost first and the root last, but
// not to itself or its contents. Without a taker, the receiver told to dragLeft is null.
void InputRouter::endDrag(Point point) {
  const Ref<Widget> dragged = dragged_.get();
  Branch candidates;
  for (Widget* widget : widgetsAt(root(), point))
    if (dragged != widget && !widget->isInside(dragged.get()) && isReached(*widget)) candidates.emplace_back(widget);
  if (locks_.empty()) candidates.emplace_back(&root());
  Widget* receiver = nullptr;
  for (const Ref<Widget>& widget : candidates)
    if (!widget->isDestroyed() && widget->tell(widget->dropped, &Widget::onDrop, *dragged, point)) {
      receiver = widget.get();
      break;
    }
  // A handler may have passed the drag on, or ended what was dragged.
  leaveDrag(dragged_ ? Ref<Widget>(dragged_.get()) : dragged, receiver, point);
}

void InputRouter::cancelDrag() {
  // With the slot emptied, the coming release finds no widget and can make no click.
  if (Widget* held = std::exchange(pressedOn_[indexOf(MouseButton::Left)], {}).get())
    held->setState(StatePressed, false);
  leaveDrag(dragged_.get(), nullptr, {-1, -1});
}

void InputRouter::leaveDrag(const Ref<Widget>& dragged, Widget* receiver, Point point) {
  // Cleared first, so that the handlers of dragLeft already find no drag going on.
  dragged_ = {};
  dragged->setState(StateDragging, false);
  dragged->tell(dragged->dragLeft, &Widget::onDragLeave, receiver, point);
}

// Keys

static bool isEmptyLine(const Widget& widget) {
  const auto* line = dynamic_cast<const TextEdit*>(&widget);
  return line && line->text().empty();
}

static const Widget* windowOf(const Widget& widget) {
  const Widget* outer = &widget;
  while (outer->parent() && outer->parent() != &root()) outer = outer->parent();
  return outer;
}

// A grab is suspended, not lost, while another window covers it. With the grabber's window at
// position 1, focus that has since gone to a window at 3 gives null, and to one at 0 leaves the
// grab in force; when the focus returns, so does the grab.
Widget* InputRouter::keyGrabber() const {
  Widget* grabber = keyboardGrabber_.get();
  const Widget* focused = root().focusedChild_;
  const bool isCovered = grabber && focused && focused != focusedAtGrab_.get() &&
                         root().childPosition(focused) > root().childPosition(windowOf(*grabber));
  return isCovered ? nullptr : grabber;
}

void InputRouter::pressKey(int key, int modifiers) {
  const InputScope scope(*this);
  isClickLatest_ = false;
  keyModifiers_ = modifiers;
  if (usedModifiers && !keyGrabber()) modifiers = usedModifiers(key, modifiers);
  // The hearers are settled when the key goes down, so that its repeats and release go to them
  // even if a handler moves the focus.
  const Branch hearing = hearersOf(key, modifiers);
  down_[key] = {.hearing = {hearing.begin(), hearing.end()}, .heldModifiers = keyModifiers_, .modifiers = modifiers};
  keyDown_ = key;
  if (key == KeyEscape && dragged_) {
    cancelDrag();
    return endKey();
  }
  offerEnterKeys(key, [&](int meaning) {
    const Ref<Widget> grabber = keyGrabber();
    if (grabber && grabber->tell(grabber->keyDown, &Widget::onKeyDown, meaning, modifiers)) {
      endKey();
      return true;
    }
    Widget* const taker = offer(hearing, &Widget::keyDown, &Widget::onKeyDown, meaning, modifiers);
    // From here on only the taker hears the repeats. An entry made meanwhile, as by a handler that
    // locked the input, must stay.
    if (taker && !down_[key].taken) down_[key].taken = TakenKey{Weak<Widget>(taker)};
    return taker != nullptr;
  });
}

void InputRouter::releaseKey(int key, int modifiers) {
  const InputScope scope(*this);
  KeyState state = stateOf(key, modifiers);
  state.taken.reset();  // all learn that it is up
  // Removed before the handlers run, which thus find the key up already. They still get the
  // modifiers it was pressed with.
  down_.erase(key);
  keyModifiers_ = state.heldModifiers;
  const Branch hearing = keyBranch(state);
  offerEnterKeys(key, [&](int meaning) {
    const Ref<Widget> grabber = keyGrabber();
    return (grabber && grabber->tell(grabber->keyUp, &Widget::onKeyUp, meaning, state.modifiers)) ||
           offer(hearing, &Widget::keyUp, &Widget::onKeyUp, meaning, state.modifiers);
  });
}

// A key whose press was not noted gets a state without hearers, for which keyBranch() falls back
// on the focused widget.
InputRouter::KeyState InputRouter::stateOf(int key, int modifiers) const {
  const auto held = down_.find(key);
  return held == down_.end() ? KeyState{.heldModifiers = modifiers, .modifiers = modifiers} : held->second;
}

InputRouter::Branch InputRouter::hearersOf(int key, int modifiers) const {
  Branch hearing = branchOf(focusedWidget(), false);
  if (Widget* window = windowOverFocus(key, modifiers)) {
    Branch above = branchOf(innermost(window), false);
    std::erase(above, Ref<Widget>(&root()));  // it hears a key last
    const auto* dialog = dynamic_cast<const WindowWidget*>(window);
    const bool isLineFirst =
        key == KeyEscape && dialog && dialog->isQuestion() && !hearing.empty() && isEmptyLine(*hearing[0]);
    // A window above the focus hears the key first, yet an empty focused line precedes a question
    // for Escape. With the focus branch line, panel, root and the window's button, question, the
    // order is line, button, question, panel, root.
    hearing.insert(hearing.begin() + (isLineFirst ? 1 : 0), above.begin(), above.end());
  }
  return hearing;
}

InputRouter::Branch InputRouter::keyBranch(const KeyState& key) const {
  const auto isThere = [](const Weak<Widget>& widget) { return widget && widget->isVisible(); };
  // If the taker is gone or hidden, nobody hears the key; it does not pass to another widget.
  if (key.taken) return isThere(key.taken->by) ? Branch{key.taken->by.get()} : Branch();
  Branch branch;
  for (const Weak<Widget>& widget : key.hearing)
    if (isThere(widget)) branch.emplace_back(widget.get());
  // When none of them is left but the root, whoever has the keys now hears it.
  const bool isAnybodyThere = !branch.empty() && branch[0].get() != &root();
  return isAnybodyThere ? branch : branchOf(focusedWidget(), false);
}

bool InputRouter::offerKeyPress(int key, int ticks, const KeyState& state) {
  const Ref<Widget> grabber = keyGrabber();
  if (!state.taken && grabber && grabber->hearKeyPress(key, state.modifiers, ticks)) return true;
  for (const Ref<Widget>& widget : keyBranch(state)) {
    // A key repeat that comes sooner than the widget's repeat delay is dropped.
    const int delay = widget->keyRepeatDelay();
    // With a delay of 100, a repeat at 180 after one at 120 falls into the same step and is
    // dropped; one at 200 passes. A dropped repeat counts as taken, so no widget farther out hears
    // it either.
    if (delay > 0 && ticks > 0 && ticks / delay == state.ticks / delay) return true;
    if (!widget->isDestroyed() && widget->hearKeyPress(key, state.modifiers, ticks)) return true;
  }
  return false;
}

void InputRouter::repeatKey(int key, int modifiers, int ticks) {
  const InputScope scope(*this);
  // A copy made before the ticks are updated, since offerKeyPress() compares the new ticks with
  // the previous ones.
  const KeyState state = stateOf(key, modifiers);
  keyModifiers_ = state.heldModifiers;
  if (const auto held = down_.find(key); held != down_.end()) {
    held->second.ticks = ticks;
    const Branch hearing = keyBranch(state);  // another window, when that has closed in which it went down
    if (!state.taken) held->second.hearing = {hearing.begin(), hearing.end()};
  }
  // Zero ticks are the first press of the key, not a repeat.
  isRepeatHeard_ = ticks > 0;
  offerEnterKeys(key, [&](int meaning) { return offerKeyPress(meaning, ticks, state); });
  isRepeatHeard_ = false;
}

void InputRouter::typeText(const std::string& text) {
  const InputScope scope(*this);
  // Text follows the key pressed last: if a widget took that key, the text is offered to it alone.
  // The keyboard's grabber is not asked.
  offer(keyBranch(stateOf(keyDown_, NoModifier)), &Widget::keyText, &Widget::onKeyText, text);
}

bool InputRouter::isLineBegun() const {
  const auto* line = dynamic_cast<const TextEdit*>(focusedWidget());
  return line && line->isEditable() && !line->text().empty();
}

Widget* InputRouter::windowOverFocus(int key, int modifiers) const {
  // Which keys a question may have while the focus is below it: Up and Down, and Enter as long as
  // no line has been begun, but none that the focused field needs for writing.
  const auto isFree = [&] {
    if (writesText(key, modifiers)) return false;
    return isEnter(key) ? !isLineBegun() : key == KeyUp || key == KeyDown;
  };
  // From the front back to the focused window. The first shown, draggable window that takes keys
  // decides alone, even if it does not want this key.
  for (auto window = root().children_.rbegin(); window != root().children_.rend(); ++window) {
    if (window->get() == root().focusedChild_) return nullptr;
    if (!(*window)->isShown() || !(*window)->isDraggable()) continue;
    const auto* dialog = dynamic_cast<const WindowWidget*>(window->get());
    if (dialog && !dialog->takesKeys()) continue;
    return key == KeyEscape || (dialog && dialog->isQuestion() && isFree()) ? window->get() : nullptr;
  }
  return nullptr;
}

bool InputRouter::writesText(int key, int modifiers) const {
  const auto* field = dynamic_cast<const TextEdit*>(focusedWidget());
  if (!field || !field->uses(key, modifiers)) return false;
  // A field with text keeps every key it uses. An empty one keeps only those that type or paste,
  // which leaves it nothing to do with an arrow key.
  return TextEdit::typesCharacter(key, modifiers) || key == 'V' || !field->text().empty();  // Ctrl+V pastes
}

}  // namespace qn
