#include "engine/toolkit/input_router.h"

#include <algorithm>

#include "engine/base/clock.h"
// #include "engine/system/sound.h"
#include "engine/toolkit/arranger.h"

namespace qn {

namespace {

constexpr int kDoubleClickMs = 500;
constexpr int kDoubleClickReach = 4;
constexpr int kDragReach = 3;  // a hand that clicks is not perfectly still

int distance(Point a, Point b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

std::size_t indexOf(MouseButton button) { return std::min<std::size_t>(static_cast<std::size_t>(button), 5); }

/// First what the class does itself, then everybody else.
template <class S, class Own, class... A>
bool answers(Widget& widget, const S& signal, Own&& own, A&&... arguments) {
  return (!signal.isReplaced() && own()) || signal(widget, arguments...);
}

}  // namespace

Class& InputRouter::type() {
  static Class c =
      Class::of<InputRouter>("InputRouter", Object::type())
          .nameSpace()
          .operation("grabMouse", &InputRouter::grabMouse)
          .operation("releaseMouse", [](InputRouter& router, Widget& widget) { router.releaseMouse(widget); })
          .operation("mouseGrabber", &InputRouter::mouseGrabber)
          .operation("grabKeyboard", &InputRouter::grabKeyboard)
          .operation("releaseKeyboard", &InputRouter::releaseKeyboard)
          .operation("lockInput", &InputRouter::lockInput)
          .operation("unlockInput", &InputRouter::unlockInput)
          .operation("draggedWidget", &InputRouter::draggedWidget);
  return c;
}

InputRouter& InputRouter::the() {
  static Ref<InputRouter> router = make<InputRouter>();
  return *router;
}

// Overrides

void InputRouter::grabMouse(Widget& widget) { mouseGrabber_ = Weak<Widget>(&widget); }
void InputRouter::releaseMouse(Widget& widget) {
  if (mouseGrabber_.get() == &widget) mouseGrabber_ = {};
}
void InputRouter::grabKeyboard(Widget& widget) { keyboardGrabber_ = Weak<Widget>(&widget); }
void InputRouter::releaseKeyboard(Widget& widget) {
  if (keyboardGrabber_.get() == &widget) keyboardGrabber_ = {};
}

void InputRouter::lockInput(Widget& widget) {
  Lock lock{Weak<Widget>(&widget), {}};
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
  auto isInside = [&](const Weak<Widget>& other) {
    const Widget* w = other.get();
    return w && (w == &widget || w->isInside(&widget));
  };
  if (isInside(hovered_)) hover(nullptr);
  for (Weak<Widget>& pressed : pressedOn_)
    if (isInside(pressed)) std::exchange(pressed, {})->setState(StatePressed, false);
  if (!widget.isShown() || widget.isEnding_) {
    std::erase_if(locks_, [&](const Lock& lock) { return !lock.widget || lock.widget.get() == &widget; });
    for (Lock& lock : locks_)  // shown again, it is a window opened later
      std::erase_if(lock.blocked, [&](const Weak<Widget>& window) { return !window || window.get() == &widget; });
  }
  if (!widget.isEnding_) return;
  if (isInside(mouseGrabber_)) mouseGrabber_ = {};
  if (isInside(keyboardGrabber_)) keyboardGrabber_ = {};
  if (isInside(dragged_)) dragged_ = {};
}

void InputRouter::passDrag(Widget& to) {
  if (Widget* before = dragged_.get()) before->setState(StateDragging, false);
  dragged_ = Weak<Widget>(&to);
  to.setState(StateDragging, true);
}

// Finding widgets

Widget* InputRouter::widgetAt(Widget& in, Point point, bool phantoms) {
  if (!in.isVisible()) return nullptr;
  auto search = [&](auto& search, Widget& widget, const Rect& place) -> Widget* {
    if (!place.contains(point)) return nullptr;
    const Borders& padding = widget.form_.padding;
    const bool isCut = widget.form_.clipping &&
                       (point.x < place.x + padding.left || point.y < place.y + padding.top ||
                        point.x >= place.right() - padding.right || point.y >= place.bottom() - padding.bottom);
    if (!isCut) {
      const Point origin = place.position() - widget.form_.virtualOffset;
      for (auto child = widget.children_.rbegin(); child != widget.children_.rend(); ++child)
        if ((*child)->form_.shown)
          if (Widget* found = search(search, **child, (*child)->box_.moved(origin))) return found;
    }
    return widget.form_.phantom && !phantoms && &widget != &in ? nullptr : &widget;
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
  for (; widget && isReached(*widget); widget = widget->parent_) {
    // What is inside a disabled widget is disabled too.
    if (!evenDisabled && !widget->isEnabled())
      branch.clear();
    else
      branch.emplace_back(widget);
  }
  return branch;
}

InputRouter::Branch InputRouter::focusedBranch() const {
  auto innermost = [](Widget* widget) {
    while (widget->focusedChild_ && widget->focusedChild_->form_.shown) widget = widget->focusedChild_;
    return widget;
  };
  Widget* widget = innermost(&root());
  // The keys of a locked window come to it wherever the focus is.
  if (!isReached(*widget))
    if (Widget* holder = locks_.back().widget.get()) widget = innermost(holder);
  return branchOf(widget, false);
}

template <class S, class Tell>
Widget* InputRouter::offer(const Branch& branch, S Widget::*signal, Tell&& tell) {
  const Widget* grabber = mouseGrabber_.get();
  for (const Ref<Widget>& widget : branch) {
    if (widget->isDestroyed()) continue;
    Widget::isUnheard_ = false;
    if (tell(*widget, (*widget).*signal)) return widget.get();
    if (widget.get() == grabber && Widget::isUnheard_ && ((*widget).*signal).isEmpty()) return widget.get();
  }
  return nullptr;
}

template <class S, class Tell>
Widget* InputRouter::offerMouse(const Branch& branch, S Widget::*signal, Tell&& tell) {
  if (const Ref<Widget> grabber = mouseGrabber_.get(); grabber && std::ranges::find(branch, grabber) == branch.end())
    if (Widget* consumer = offer({grabber}, signal, tell)) return consumer;
  return offer(branch, signal, tell);
}

// Mouse

void InputRouter::hover(Widget* widget) {
  Widget* before = hovered_.get();
  if (before == widget) return;
  CallStack stack;
  hovered_ = Weak<Widget>(widget);
  auto tell = [](Widget& hovered, bool on) {
    if (!hovered.hoverChanged.isReplaced()) hovered.onHoverChange(on);
    hovered.hoverChanged(hovered, on);
  };
  for (Widget* w = before; w; w = w->parent_)
    if (w != widget && !(widget && widget->isInside(w))) w->setState(StateHover, false);
  if (before) tell(*before, false);
  if (hovered_.get() != widget) return;  // a handler has changed the scene
  for (Widget* w = widget; w; w = w->parent_) w->setState(StateHover, true);
  if (widget) tell(*widget, true);
}

void InputRouter::updateHover() {
  if (pointer_ != Point{-1, -1}) hover(target(pointer_));
}

Widget* InputRouter::heldWidget() const {
  for (const Weak<Widget>& pressed : pressedOn_)
    if (pressed) return pressed.get();
  return nullptr;
}

void InputRouter::pressMouse(Point point, MouseButton button) {
  CallStack stack;
  pointer_ = point;
  updateHover();
  const Branch branch = branchOf(target(point), false);
  const Ref<Widget> widget = branch.empty() ? nullptr : branch[0];
  const bool isLeft = button == MouseButton::Left;

  const bool isSecond = isLeft && widget && clicked_.get() == widget.get() &&
                        clockMillis() - clickedTime_ <= kDoubleClickMs &&
                        distance(point, clickedAt_) <= kDoubleClickReach;
  clicked_ = {};
  Widget* consumer = nullptr;
  if (isSecond)
    consumer = offerMouse(branch, &Widget::doubleClicked, [&](Widget& w, auto& signal) {
      return answers(
          w, signal, [&] { return w.onDoubleClick(point); }, point);
    });
  const bool isDouble = consumer != nullptr;

  if (widget && !widget->isDestroyed()) {
    pressedOn_[indexOf(button)] = Weak<Widget>(widget);
    widget->setState(StatePressed, true);
    for (const Ref<Widget>& w : branch)
      if (w->form_.focusable) {
        if (w->parent_) w->focus(FocusReason::Mouse);
        break;
      }
  }
  if (!isDouble)
    consumer = offerMouse(branch, &Widget::mousePressed, [&](Widget& w, auto& signal) {
      return answers(
          w, signal, [&] { return w.onMousePress(point, button); }, point, button);
    });
  if (!isLeft) return;
  pressedAt_ = point;
  mayDrag_ = !isDouble;
  // A press that its own widget consumes is no click; one that an ancestor consumes still is.
  isClickDue_ = widget && !isDouble && consumer != widget.get();
  if (isClickDue_) {
    clicked_ = Weak<Widget>(widget);
    clickedAt_ = point;
    clickedTime_ = clockMillis();
  }
}

void InputRouter::releaseMouse(Point point, MouseButton button) {
  CallStack stack;
  pointer_ = point;
  const Ref<Widget> widget = pressedOn_[indexOf(button)].get();
  offerMouse(branchOf(widget ? widget.get() : target(point), false), &Widget::mouseReleased,
             [&](Widget& w, auto& signal) {
               return answers(
                   w, signal, [&] { return w.onMouseRelease(point, button); }, point, button);
             });
  pressedOn_[indexOf(button)] = {};
  if (widget &&
      std::ranges::none_of(pressedOn_, [&](const Weak<Widget>& other) { return other.get() == widget.get(); }))
    widget->setState(StatePressed, false);
  if (button != MouseButton::Left) return;
  mayDrag_ = false;
  if (dragged_) {
    endDrag(point);
  } else if (isClickDue_ && widget && !widget->isDestroyed() && widget->isVisible() && widget->containsPoint(point) &&
             !branchOf(widget.get(), false).empty() && branchOf(widget.get(), false)[0] == widget) {
    widget->click(point);
  }
  isClickDue_ = false;
  updateHover();
}

bool Widget::click(Point position) {
  CallStack stack;
  // if (form_.clickSound) Sound::the().playNumbered(form_.clickSound);
  return answers(
      *this, clicked, [&] { return onClick(position); }, position);
}

void InputRouter::moveMouse(Point point) {
  if (point == pointer_) return;
  CallStack stack;
  const Point moved = pointer_ == Point{-1, -1} ? Point() : point - pointer_;
  pointer_ = point;
  updateHover();
  if (const Ref<Widget> dragged = dragged_.get()) {
    if (!dragged->dragMoved.isReplaced()) dragged->onDragMove(point, moved);
    dragged->dragMoved(*dragged, point, moved);
  }
  Widget* held = heldWidget();
  auto tell = [&](Widget& w, auto& signal) {
    return answers(
        w, signal, [&] { return w.onMouseMove(point, moved); }, point, moved);
  };
  const Branch branch = branchOf(held ? held : target(point), true);
  bool isRootTold = false;
  Widget* consumer = offerMouse(branch, &Widget::mouseMoved, [&](Widget& w, auto& signal) {
    isRootTold |= &w == &root();
    return tell(w, signal);
  });
  if (!isRootTold) tell(root(), root().mouseMoved);
  if (!consumer && held && mayDrag_ && distance(point, pressedAt_) >= kDragReach) beginDrag(point);
}

void InputRouter::turnWheel(Point point, MouseWheel direction) {
  CallStack stack;
  pointer_ = point;
  offerMouse(branchOf(target(point), false), &Widget::mouseWheeled, [&](Widget& w, auto& signal) {
    return answers(
        w, signal, [&] { return w.onMouseWheel(point, direction); }, point, direction);
  });
  updateHover();
}

// Drags

void InputRouter::beginDrag(Point point) {
  mayDrag_ = false;
  for (const Ref<Widget>& widget : branchOf(pressedOn_[indexOf(MouseButton::Left)].get(), false)) {
    if (!widget->form_.draggable) {
      if (!widget->clicked.isEmpty()) return;  // who holds a button does not mean the window behind it
      continue;
    }
    dragged_ = Weak<Widget>(widget);
    widget->setState(StateDragging, true);
    if (!answers(
            *widget, widget->dragEntered, [&] { return widget->onDragEnter(pressedAt_); }, pressedAt_)) {
      widget->setState(StateDragging, false);
      dragged_ = {};
      return;
    }
    isClickDue_ = false;
    clicked_ = {};
    if (const Ref<Widget> dragged = dragged_.get()) {
      const Point moved = point - pressedAt_;
      if (!dragged->dragMoved.isReplaced()) dragged->onDragMove(point, moved);
      dragged->dragMoved(*dragged, point, moved);
    }
    return;
  }
}

void InputRouter::endDrag(Point point) {
  const Ref<Widget> dragged = dragged_.get();
  Ref<Widget> receiver;
  std::vector<Ref<Widget>> candidates;
  for (Widget* widget : widgetsAt(root(), point))
    if (widget != dragged && !widget->isInside(dragged.get()) && isReached(*widget)) candidates.emplace_back(widget);
  if (locks_.empty()) candidates.emplace_back(&root());
  for (const Ref<Widget>& widget : candidates) {
    if (widget->isDestroyed()) continue;
    if (!answers(
            *widget, widget->dropped, [&] { return widget->onDrop(*dragged, point); }, *dragged, point))
      continue;
    receiver = widget;
    break;
  }
  dragged_ = {};
  dragged->setState(StateDragging, false);
  if (!dragged->dragLeft.isReplaced()) dragged->onDragLeave(receiver.get(), point);
  dragged->dragLeft(*dragged, receiver.get(), point);
}

// Keys

void InputRouter::pressKey(int key, int modifiers) {
  CallStack stack;
  auto tell = [&](Widget& w, auto& signal) {
    return answers(
        w, signal, [&] { return w.onKeyDown(key, modifiers); }, key, modifiers);
  };
  const Ref<Widget> grabber = keyboardGrabber_.get();
  isKeyTaken_ = grabber && tell(*grabber, grabber->keyDown);
  if (!isKeyTaken_) offer(focusedBranch(), &Widget::keyDown, tell);
}

void InputRouter::releaseKey(int key, int modifiers) {
  CallStack stack;
  auto tell = [&](Widget& w, auto& signal) {
    return answers(
        w, signal, [&] { return w.onKeyUp(key, modifiers); }, key, modifiers);
  };
  if (const Ref<Widget> grabber = keyboardGrabber_.get(); grabber && tell(*grabber, grabber->keyUp)) return;
  offer(focusedBranch(), &Widget::keyUp, tell);
}

void InputRouter::repeatKey(int key, int modifiers, int ticks) {
  if (isKeyTaken_) return;
  CallStack stack;
  auto tell = [&](Widget& w, auto&) { return w.hearKeyPress(key, modifiers, ticks); };
  if (const Ref<Widget> grabber = keyboardGrabber_.get(); grabber && tell(*grabber, grabber->keyPressed)) return;
  offer(focusedBranch(), &Widget::keyPressed, tell);
}

bool Widget::hearKeyPress(int key, int modifiers, int ticks) {
  return answers(
      *this, keyPressed, [&] { return onKeyPress(key, modifiers, ticks); }, key, modifiers, ticks);
}

void InputRouter::typeText(const std::string& text) {
  if (isKeyTaken_) return;
  CallStack stack;
  offer(focusedBranch(), &Widget::keyText, [&](Widget& w, auto& signal) {
    return answers(
        w, signal, [&] { return w.onKeyText(text); }, text);
  });
}

}  // namespace qn
