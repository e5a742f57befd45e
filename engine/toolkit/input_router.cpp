#include "engine/toolkit/input_router.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/scoped_flag.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

constexpr int kDoubleClickMs = 500;
constexpr int kDoubleClickReach = 4;
constexpr int kLongestTapMs = 300;
constexpr int kSlipMs = 100;    // by which a hand lets go of Shift or Ctrl before the button
constexpr int kLateMs = 35;     // by which a hand presses Shift or Ctrl after the button
constexpr int kForKeyMs = 80;   // before a drop, in which the other hand presses Shift or Ctrl for a key
constexpr int kHotkeyMs = 200;  // after a hotkey, in which the Shift and Ctrl held for it still belong to it
constexpr int kDragReach = 6;   // pixels that the pointer may move before a click becomes a drag

bool isIn(const Weak<Widget>& inner, const Widget& widget) {
  return inner && (inner.get() == &widget || inner->isInside(&widget));
}

/// Who does not tell the keyboard's Enter keys apart knows KeyEnter alone: it stands for one that nobody has taken.
template <class F>
bool offerEnterKeys(int key, F offer) {
  return offer(key) || (isEnter(key) && key != KeyEnter && offer(int{KeyEnter}));
}

/// The side buttons are keys, wherever the pointer is.
bool isHotkey(MouseButton button) { return button == MouseButton::Fourth || button == MouseButton::Fifth; }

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

InputRouter::InputScope::InputScope(InputRouter& router) : depth(router.inputDepth_) {
  if (depth == 0) LayoutPass::settle();
  ++depth;
}

InputRouter::InputScope::~InputScope() {
  if (depth == 1) LayoutPass::settle();
  --depth;
}

// Overrides

void InputRouter::grabMouse(Widget& widget) { mouseGrabber_ = Weak<Widget>(&widget); }
void InputRouter::releaseMouse(Widget& widget) {
  if (mouseGrabber_.get() == &widget) mouseGrabber_ = {};
}
void InputRouter::grabKeyboard(Widget& widget) {
  keyboardGrabber_ = Weak<Widget>(&widget);
  focusedAtGrab_ = Weak<Widget>(root().focusedChild_);
}
void InputRouter::releaseKeyboard(Widget& widget) {
  if (keyboardGrabber_.get() == &widget) keyboardGrabber_ = {};
}

void InputRouter::lockInput(Widget& widget) {
  Lock lock{Weak<Widget>(&widget), {}, isWriting() ? typedInto_ : Weak<Widget>()};
  for (const Ref<Widget>& window : root().children())
    if (window->isShown()) lock.blocked.emplace_back(window);
  locks_.push_back(std::move(lock));
  updateHover();
}

void InputRouter::unlockInput(Widget& widget) {
  auto found =
      std::ranges::find(locks_.rbegin(), locks_.rend(), &widget, [](const Lock& lock) { return lock.widget.get(); });
  if (found != locks_.rend()) locks_.erase(std::next(found).base());
  updateHover();
}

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

void InputRouter::forget(Widget& widget) {
  const auto isInside = [&](const Weak<Widget>& other) { return isIn(other, widget); };
  for (Weak<Widget>& pressed : pressedOn_)
    if (isInside(pressed)) std::exchange(pressed, {})->setState(StatePressed, false);
  if (isInside(hoveredWidget())) hover(nullptr);
  if (isInside(typedInto_)) endWriting();
  std::erase_if(locks_, [&](const Lock& lock) { return !lock.widget || isInside(lock.widget); });
  for (Lock& lock : locks_)  // shown again, it is a window opened later
    std::erase_if(lock.blocked, [&](const Weak<Widget>& window) { return !window || window.get() == &widget; });
  if (!widget.isEnding_) return;
  if (isInside(mouseGrabber_)) mouseGrabber_ = {};
  if (isInside(keyboardGrabber_)) keyboardGrabber_ = {};
  if (isInside(dragged_)) dragged_ = {};
}

void InputRouter::reuse(const Widget& row) {
  for (Weak<Widget>& pressed : pressedOn_)
    if (isIn(pressed, row)) std::exchange(pressed, {})->setState(StatePressed, false);
  for (Weak<Widget>* meant : {&lastPress_.target, &clicked_})
    if (isIn(*meant, row)) *meant = {};
}

void InputRouter::carry(const Widget& window, Point by) {
  if (!heldWidget() || !isIn(aimedAt_, window)) return;
  aimOffset_ = aimOffset_ + by;
  pressedAt_ = pressedAt_ + by;
}

// Finding widgets

Widget* InputRouter::widgetAt(Widget& in, Point point, bool phantoms) {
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
    return !isHit || (widget.form_.phantom && !phantoms && &widget != &in) ? nullptr : &widget;
  };
  return search(search, in, in.rect());
}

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

Widget* InputRouter::target(Point point) const {
  Widget* widget = widgetAt(root(), point);
  return widget && isReached(*widget) ? widget : nullptr;
}

InputRouter::Branch InputRouter::branchOf(Widget* widget, bool evenDisabled) const {
  Branch branch;
  const bool isLine = widget && !locks_.empty() && locks_.back().line.get() == widget;
  for (; widget && (isLine || isReached(*widget)); widget = widget->parent_) {
    // What is inside a disabled widget is disabled too.
    if (!evenDisabled && !widget->isEnabled())
      branch.clear();
    else
      branch.emplace_back(widget);
  }
  return branch;
}

Widget* InputRouter::innermost(Widget* widget) {
  while (widget->focusedChild_ && widget->focusedChild_->form_.shown) widget = widget->focusedChild_;
  return widget;
}

Widget* InputRouter::focusedWidget() const {
  Widget* widget = innermost(&root());
  // The keys of a locked window come to it wherever the focus is.
  if (!isReached(*widget) && locks_.back().line.get() != widget)
    if (Widget* holder = locks_.back().widget.get()) widget = innermost(holder);
  return widget;
}

void InputRouter::updateActive() {
  noteFocus();
  Widget *now = focusedWidget(), *before = active_.get();
  if (now == before) return;
  active_ = Weak<Widget>(now);
  const bool isSameWindow = before && windowOf(*before) == windowOf(*now);
  if (!isSameWindow) {  // what he has pressed and written was for the other
    keyTime_ = 0;
    if (!isIn(typedInto_, *windowOf(*now))) endWriting();
  }
  if (before) before->setState(StateActive, false);
  now->setState(StateActive, true);
  TextEdit *left = enclosing<TextEdit>(before), *entered = enclosing<TextEdit>(now);
  if (left == entered) return;
  if (left) left->changeActive(false);
  if (entered) entered->changeActive(true);
  if (entered && isSameWindow && inputDepth_ > 0) beginWriting(*entered);
}

template <class S, class Own, class... A>
Widget* InputRouter::offer(const Branch& branch, S Widget::*signal, Own own, A... event) {
  const Widget* grabber = mouseGrabber_.get();
  for (const Ref<Widget>& widget : branch) {
    if (widget->isDestroyed()) continue;
    Widget::isUnheard_ = false;
    if (widget->tell((*widget).*signal, own, event...)) return widget.get();
    if (widget.get() == grabber && Widget::isUnheard_ && ((*widget).*signal).isEmpty()) return widget.get();
  }
  return nullptr;
}

template <class S, class Own, class... A>
bool InputRouter::isGrabbed(const Branch& branch, S Widget::*signal, Own own, A... event) {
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

Widget* InputRouter::heldWidget() const {
  for (const Weak<Widget>& pressed : pressedOn_)
    if (pressed) return pressed.get();
  return nullptr;
}

std::optional<Point> InputRouter::aimedPoint(Point point, ShiftingContainer::Hand hand) {
  const std::vector<Widget*> below = widgetsAt(root(), point);
  for (auto at = below.begin(); at != below.end(); ++at) {
    const auto* moved = dynamic_cast<const ShiftingContainer*>(*at);
    const std::optional<Point> aimed = moved ? moved->aimedPoint(point, hand) : point;
    if (aimed == point) continue;
    const auto covers = [at](const Widget* over) { return !over->isPhantom() && !over->isInside(*at); };
    return std::any_of(below.begin(), at, covers) ? point : aimed;
  }
  return point;
}

/// The second press of a double click is meant for what got the first, and for nothing that lies there since.
bool InputRouter::isPressMeant(Point point, MouseButton button, Widget* target) {
  std::erase_if(quickLists_, [](const Weak<Widget>& list) { return !list; });
  const auto list = std::ranges::find_if(
      quickLists_, [&](const Weak<Widget>& each) { return target && target->isInside(each.get()); });
  const Press last =
      std::exchange(lastPress_, Press{button, point, clockMillis(), Window::the().modifiers(), Weak<Widget>(target),
                                      list == quickLists_.end() ? Weak<Widget>() : *list});
  isSecondPress_ = last.button == button && last.modifiers == lastPress_.modifiers &&
                   lastPress_.time - last.time <= kDoubleClickMs && distance(point, last.at) <= kDoubleClickReach;
  if (!isSecondPress_) clicked_ = {};
  const bool isSameList = last.list && last.list.get() == lastPress_.list.get();
  return !isSecondPress_ || (!last.hasChangedMouse && (isSameList || last.target.get() == target));
}

int InputRouter::Modifiers::within(int ms) const { return clockMillis() - time < ms ? keys : 0; }

int InputRouter::modifiers() const { return isReleaseHeard_ ? releasedWith_ : Window::the().modifiers(); }

void InputRouter::changeMouseMeaning() {
  if (isMouseHeard_)
    lastPress_.hasChangedMouse = true;
  else
    lastPress_ = {};
}

bool InputRouter::pressMouse(Point point, MouseButton button) {
  if (isHotkey(button)) return false;
  const InputScope scope(*this);
  const ScopedFlag hearing(isMouseHeard_);
  pointer_ = point;
  updateHover();
  const bool isLeft = button == MouseButton::Left;
  if (isLeft) isClickDue_ = mayDrag_ = false;
  pressedWith_[indexOf(button)].reset();
  const std::optional<Point> aimed = aimedPoint(point, ShiftingContainer::Hand::Presses);
  if (!aimed) {
    lastPress_ = {};  // the next one is no double click
    return true;
  }
  Widget* const target = this->target(*aimed);
  turnTo(enclosing<TextEdit>(target));
  if (!isPressMeant(point, button, target)) return true;
  const int down = Window::the().modifiers();
  pressedWith_[indexOf(button)] = {down & ~hotkeysModifiers(), down, clockMillis()};
  aimOffset_ = *aimed - point;
  aimedAt_ = Weak<Widget>(target);
  point = *aimed;
  if (isLeft) pressedAt_ = point;
  const Weak<Widget> clicked = std::exchange(clicked_, {});
  Branch branch = branchOf(target, false);
  if (isGrabbed(branch, &Widget::mousePressed, &Widget::onMousePress, point, button)) return true;
  if (branch.empty()) return false;

  const Ref<Widget> widget = branch[0];
  if (isLeft && clicked.get() == widget.get() && offer(branch, &Widget::doubleClicked, &Widget::onDoubleClick, point))
    return true;

  if (!widget->isDestroyed()) {
    pressedOn_[indexOf(button)] = Weak<Widget>(widget);
    widget->setState(StatePressed, true);
    auto focusable =
        std::ranges::find_if(branch, [](const Ref<Widget>& w) { return w->form_.focusable && w->parent_; });
    if (focusable != branch.end()) (*focusable)->focus(FocusReason::Mouse);
  }
  const Widget* consumer = offer(branch, &Widget::mousePressed, &Widget::onMousePress, point, button);
  if (isLeft) {
    mayDrag_ = true;
    // A press that its own widget consumes is no click; one that an ancestor consumes still is.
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
  const std::optional<PressedWith> pressedWith = std::exchange(pressedWith_[indexOf(button)], std::nullopt);
  if (!pressedWith) return true;
  const int down = Window::the().modifiers();
  // Those that go down later during a click belong to the next hotkey; those that stay down, no longer to the last one.
  const int held = dragged_ ? (down & ~pressed_.within(kForKeyMs)) | released_.within(kSlipMs)
                            : pressedWith->meant | (pressedWith->down & down);
  releasedWith_ = held & ~hotkeysModifiers();
  click_ = {releasedWith_, clockMillis()};
  downSinceClick_ = 0;
  const ScopedFlag releasing(isReleaseHeard_);
  const bool isLeft = button == MouseButton::Left;
  const Point meant = point + aimOffset_, place = isLeft && mayDrag_ && isStillClick(meant) ? pressedAt_ : meant;
  const Ref<Widget> widget = pressedOn_[indexOf(button)].get();
  const Branch branch = branchOf(widget.get(), false);
  const bool isConsumed = isGrabbed(branch, &Widget::mouseReleased, &Widget::onMouseRelease, place, button) ||
                          offer(branch, &Widget::mouseReleased, &Widget::onMouseRelease, place, button);
  pressedOn_[indexOf(button)] = {};
  if (widget && std::ranges::find(pressedOn_, widget.get(), &Weak<Widget>::get) == pressedOn_.end())
    widget->setState(StatePressed, false);
  if (!heldWidget()) aimOffset_ = {};
  if (!isLeft) return isConsumed;

  mayDrag_ = false;
  if (dragged_) {
    endDrag(point);
  } else if (std::exchange(isClickDue_, false) && widget && !widget->isDestroyed() && isClickable(*widget, place)) {
    clicked_ = Weak<Widget>(widget);
    widget->click(place);
  }
  updateHover();
  return isConsumed;
}

bool InputRouter::isClickable(Widget& widget, Point point) const {
  if (!widget.isVisible() || !widget.containsPoint(point)) return false;
  const Branch branch = branchOf(&widget, false);
  return !branch.empty() && branch[0].get() == &widget;
}

void InputRouter::moveMouse(Point point) {
  if (distance(point, lastPress_.at) > kDoubleClickReach) lastPress_ = {};
  if (point == pointer_) return updateHover();
  const InputScope scope(*this);
  const Point moved = pointer_ == Point{-1, -1} ? Point() : point - pointer_;
  pointer_ = point;
  updateHover();
  if (const Ref<Widget> dragged = dragged_.get()) dragged->tell(dragged->dragMoved, &Widget::onDragMove, point, moved);

  Widget* held = heldWidget();
  const Point meant = held ? point + aimOffset_ : point;
  Branch branch = branchOf(held ? held : target(point), true);
  // The root hears every move, whoever consumes it.
  const Ref<Widget> top(&root());
  std::erase(branch, top);
  const bool isConsumed = isGrabbed(branch, &Widget::mouseMoved, &Widget::onMouseMove, meant, moved) ||
                          offer(branch, &Widget::mouseMoved, &Widget::onMouseMove, meant, moved);
  top->tell(top->mouseMoved, &Widget::onMouseMove, point, moved);
  if (!isConsumed && mayDrag_ && distance(meant, pressedAt_) >= kDragReach && !isStillClick(meant)) beginDrag(point);
}

bool InputRouter::turnWheel(Point point, MouseWheel direction) {
  const InputScope scope(*this);
  pointer_ = point;
  lastPress_ = {};  // what he presses next is what he has scrolled to
  const Branch branch = branchOf(target(point), false);
  const bool isConsumed = isGrabbed(branch, &Widget::mouseWheeled, &Widget::onMouseWheel, point, direction) ||
                          offer(branch, &Widget::mouseWheeled, &Widget::onMouseWheel, point, direction);
  updateHover();
  // Whoever grabs the keys may wait for one to be chosen, wherever the pointer is.
  return isConsumed || (wheelKeyArea_ && !wheelKeyArea_->isHovered() && !keyGrabber());
}

// Drags

Widget* InputRouter::draggable() const {
  for (const Ref<Widget>& widget : branchOf(pressedOn_[indexOf(MouseButton::Left)].get(), false)) {
    if (widget->form_.draggable) return widget.get();
    // A hand that slips on a button or a row must not drag the window behind it.
    if (!widget->clicked.isEmpty() || !widget->mouseReleased.isEmpty()) break;
  }
  return nullptr;
}

bool InputRouter::isStillClick(Point point) const {
  Widget* widget = draggable();
  const auto* source = dynamic_cast<const DragSource*>(widget);
  return source && source->isStillClick(widget->rect(), pressedAt_, point);
}

void InputRouter::beginDrag(Point point) {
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
  if (const Ref<Widget> dragged = dragged_.get())
    dragged->tell(dragged->dragMoved, &Widget::onDragMove, point, point - pressedAt_);
  // What the pointer has reached already learns that something is dragged over it.
  if (hoveredWidget() == pressedOn_[indexOf(MouseButton::Left)].get()) return;
  hover(nullptr);
  updateHover();
}

void InputRouter::endDrag(Point point) {
  const Ref<Widget> dragged = dragged_.get();
  const std::optional<Point> aimed = aimedPoint(point, ShiftingContainer::Hand::Drops);
  if (!aimed) return leaveDrag(dragged, nullptr, {-1, -1});
  point = *aimed;
  // A window does not lie outside, though the hand has slipped there.
  if (const Rect all = root().rect(); dynamic_cast<const WindowWidget*>(dragged.get()))
    point = {std::clamp(point.x, all.x, all.right() - 1), std::clamp(point.y, all.y, all.bottom() - 1)};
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
  if (Widget* held = std::exchange(pressedOn_[indexOf(MouseButton::Left)], {}).get())
    held->setState(StatePressed, false);
  leaveDrag(dragged_.get(), nullptr, {-1, -1});
}

void InputRouter::leaveDrag(const Ref<Widget>& dragged, Widget* receiver, Point point) {
  dragged_ = {};
  dragged->setState(StateDragging, false);
  dragged->tell(dragged->dragLeft, &Widget::onDragLeave, receiver, point);
}

// Keys

void InputRouter::noteHotkey() {
  if (!isRepeatHeard_) hotkey_ = {{Window::the().modifiers(), clockMillis()}, keyDown_};
}

int InputRouter::clickModifiers(int ms) const {
  int used = click_.within(ms);
  for (const std::optional<PressedWith>& press : pressedWith_)
    if (press) used |= press->meant;
  return used;
}

int InputRouter::hotkeysModifiers() const {
  return down_.contains(hotkey_.key) ? hotkey_.keys : hotkey_.within(kHotkeyMs);
}

const Widget* InputRouter::windowOf(const Widget& widget) {
  const Widget* outer = &widget;
  while (outer->parent() && outer->parent() != &root()) outer = outer->parent();
  return outer;
}

Widget* InputRouter::keyGrabber() const {
  Widget* grabber = keyboardGrabber_.get();
  const Widget* focused = root().focusedChild_;
  const bool isCovered = grabber && focused && focused != focusedAtGrab_.get() &&
                         root().childPosition(focused) > root().childPosition(windowOf(*grabber));
  return isCovered ? nullptr : grabber;
}

void InputRouter::pressKey(int key, int modifiers) {
  const InputScope scope(*this);
  if (key == hotkey_.key) hotkey_ = {};  // pressed again, it means the same as before
  const int modifier = modifierOf(key);
  downSinceClick_ |= modifier;
  if (modifier) pressed_ = {modifier, clockMillis()};
  const int lately = hotkeysModifiers() | (click_.within(kHotkeyMs) & ~downSinceClick_);
  down_[key] = {.leftOver = isEnter(key) ? lately : findLeftOver ? findLeftOver(key, modifiers, lately) : 0};
  modifiers &= ~down_[key].leftOver;
  keyDown_ = key;
  for (std::optional<PressedWith>& press : pressedWith_)
    if (press && clockMillis() - press->time < kLateMs) press->meant |= modifier;
  // While the mouse moves something, such as a window's border, it is meant for nothing else.
  const bool isMoving =
      pressedOn_[indexOf(MouseButton::Left)] && distance(pointer_ + aimOffset_, pressedAt_) >= kDragReach;
  if (key == KeyEscape && (dragged_ || isMoving)) {
    if (dragged_) cancelDrag();
    return endKey();
  }
  Widget* const focused = focusedWidget();
  noteKey(key, modifiers);
  Widget* const onTop = key == KeyEscape ? windowOverFocus() : nullptr;
  offerEnterKeys(key, [&](int meaning) {
    const Ref<Widget> grabber = keyGrabber();
    if (grabber && grabber->tell(grabber->keyDown, &Widget::onKeyDown, meaning, modifiers)) {
      endKey();
      return true;
    }
    Branch hearing = branchOf(focused, false);
    if (onTop) {  // Escape ends the line he writes before it closes the window over it
      const bool isWriting = !hearing.empty() && dynamic_cast<TextEdit*>(hearing.front().get());
      const Branch above = branchOf(innermost(onTop), false);
      hearing.insert(hearing.begin() + isWriting, above.begin(), above.end());
    }
    Widget* const taker = offer(hearing, &Widget::keyDown, &Widget::onKeyDown, meaning, modifiers);
    if (taker && !down_[key].taken) down_[key].taken = TakenKey{Weak<Widget>(taker)};
    return taker != nullptr;
  });
  updateActive();  // he may have opened the chat's line
}

void InputRouter::releaseKey(int key, int modifiers) {
  {
    const InputScope scope(*this);
    const KeyState before = stateOf(key);
    down_.erase(key);
    const std::int64_t now = clockMillis();
    if (key == hotkey_.key) hotkey_.time = now;
    if (const int modifier = modifierOf(key)) released_ = {modifier & ~hotkeysModifiers(), now};
    if (before.isInUse && keyTime_ > clickTime_ && now - keyTime_ > kLongestTapMs) {
      isKeyRun_ = true;  // he may go on with another, in another direction
      keyTime_ = now;
    }
    offerEnterKeys(key, [&](int meaning) {
      const Ref<Widget> grabber = keyGrabber();
      return (grabber && grabber->tell(grabber->keyUp, &Widget::onKeyUp, meaning, modifiers)) ||
             offer(branchOf(focusedWidget(), false), &Widget::keyUp, &Widget::onKeyUp, meaning, modifiers);
    });
  }
  serveWaiting();  // with what the key has called
}

InputRouter::KeyState InputRouter::stateOf(int key) const {
  const auto held = down_.find(key);
  return held == down_.end() ? KeyState() : held->second;
}

InputRouter::Branch InputRouter::keyBranch(const KeyState& key) const {
  Branch branch = branchOf(focusedWidget(), false);
  if (key.taken)
    std::erase_if(branch, [&key](const Ref<Widget>& widget) { return widget.get() != key.taken->by.get(); });
  return branch;
}

Widget* InputRouter::offerKeyPress(int key, int modifiers, int ticks, const KeyState& before) {
  const Ref<Widget> grabber = keyGrabber();
  if (!before.taken && grabber && grabber->hearKeyPress(key, modifiers, ticks)) return grabber.get();
  // Who goes on typing has done with the key before, though it is not up yet.
  if (ticks > 0 && key != keyDown_ && !before.taken && writesText(key, modifiers)) return focusedWidget();
  for (const Ref<Widget>& widget : keyBranch(before)) {
    // A key repeat that comes sooner than the widget's repeat delay is dropped.
    const int delay = widget->keyRepeatDelay();
    if (delay > 0 && ticks > 0 && ticks / delay == before.ticks / delay) return widget.get();
    if (!widget->isDestroyed() && widget->hearKeyPress(key, modifiers, ticks)) return widget.get();
  }
  return nullptr;
}

void InputRouter::repeatKey(int key, int modifiers, int ticks) {
  const InputScope scope(*this);
  const KeyState before = down_[key];
  modifiers &= ~before.leftOver;
  down_[key].ticks = ticks;
  Widget* taker = nullptr;
  isRepeatHeard_ = ticks > 0;
  offerEnterKeys(key, [&](int meaning) { return taker = offerKeyPress(meaning, modifiers, ticks, before); });
  isRepeatHeard_ = false;
  // A key that writes no text counts as a hotkey, whether or not a widget takes it, unless it moves him.
  const bool isHotkey = ticks == 0 && !modifierOf(key) && !isWheel(key) && !writesText(key, modifiers) &&
                        !(isStep && isStep(key, modifiers));
  if (isHotkey) hotkey_ = {{modifiers, clockMillis()}, key};
  noteUse(key, taker);
}

void InputRouter::typeText(const std::string& text) {
  const InputScope scope(*this);
  const KeyState key = stateOf(keyDown_);
  Widget* taker = offer(keyBranch(key), &Widget::keyText, &Widget::onKeyText, text);
  if (key.taken) return;
  noteText(taker);
}

bool InputRouter::writesText(int key, int modifiers) const {
  const auto* field = dynamic_cast<const TextEdit*>(focusedWidget());
  if (!field || !field->uses(key, modifiers)) return false;
  return TextEdit::typesCharacter(key, modifiers) || !field->text().empty();
}

}  // namespace qn
