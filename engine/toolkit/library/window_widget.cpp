#include "engine/toolkit/library/window_widget.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/floating_place.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/text_edit.h"

namespace qn {

namespace {

constexpr int kDeafMs = 500;  // for as long, nobody can have read a question

/// Inside the room or, when it is the longer of the two, covering it: so each of its ends can be pulled into sight.
int keptIn(int start, int length, int roomStart, int roomLength) {
  const int atEnd = roomStart + roomLength - length;
  return std::clamp(start, std::min(roomStart, atEnd), std::max(roomStart, atEnd));
}

}  // namespace

Class& WindowWidget::type() {
  static Class c = Class::of<WindowWidget>("UIWindow", Widget::type())
                       .property("hotkeyBlock", &WindowWidget::hotkeyBlock, &WindowWidget::setHotkeyBlock)
                       .signal(&WindowWidget::enterPressed)
                       .signal(&WindowWidget::escapePressed);
  return c;
}

WindowWidget::WindowWidget() {
  setDraggable(true);
  setAutoFocus(AutoFocus::First);
  change(&ComputedStyle::textAlign, AlignTop | AlignHorizontalCenter);
  connect(this, root().geometryChanged, [this] {
    if (parent() == &root()) stayInside();
  });
  // A handler, not an override: whatever is open inside the window hears Escape first (see Keyboard::bindEscape).
  connect(this, keyDown, [this](int key, int modifiers) {
    if (key != KeyEscape || modifiers != NoModifier || escapePressed.isEmpty()) return false;
    if (takesKeys()) escapePressed(*this);
    return true;
  });
}

void WindowWidget::stayInside() {
  using enum AnchorEdge;
  const auto isAnchored = [this](AnchorEdge edge) { return hasAnchor(edge); };
  const auto edges = {Top, Bottom, Left, Right, VerticalCenter, HorizontalCenter};
  if (!parent() || parent()->layout() || std::ranges::any_of(edges, isAnchored)) return;
  const Size room = parent()->size();  // this lays out, and a handler may take the window away
  if (!parent()) return;
  const Rect own = rectWithin(*parent(), *this);
  if (own.position() != pushedTo_) leftAt_ = own.position();
  pushedTo_ = movedInto({0, 0, room.width, room.height}, {leftAt_.x, leftAt_.y, own.width, own.height}).position();
  setPosition(parent()->position() + pushedTo_);
}

bool WindowWidget::onKeyPress(int key, int modifiers, int ticks) {
  if (key == KeyTab && (modifiers & ~ShiftModifier) == 0) return stepThroughFields(modifiers ? -1 : 1);
  if (key != KeyEnter || modifiers != NoModifier || enterPressed.isEmpty()) return false;
  if (ticks == 0 && takesKeys() && takesPresses()) enterPressed(*this);
  return true;
}

bool WindowWidget::takesPresses() const { return !isQuestion_ || clockMillis() >= clicksFrom_; }
bool WindowWidget::takesKeys() const { return !isQuestion_ || clockMillis() >= keysFrom_; }
void WindowWidget::ignoreKeysForNow() { keysFrom_ = clockMillis() + kDeafMs; }

bool WindowWidget::onMousePress(Point, MouseButton) {
  raiseWithDialogs();  // a question may not get the keys, which would raise it
  return false;
}

std::vector<Widget*> WindowWidget::fieldsInReadingOrder() const {
  std::vector<Widget*> fields;
  const auto gather = [&](const auto& gather, const Widget& in) -> void {
    for (const Ref<Widget>& child : in.children()) {
      if (!child->isShown() || !child->isEnabled()) continue;
      const auto* text = dynamic_cast<const TextEdit*>(child.get());
      const bool isBar = dynamic_cast<const ScrollBar*>(child.get()) && child->isFocusable();
      if (isBar || (text && text->isEditable())) fields.push_back(child.get());
      gather(gather, *child);
    }
  };
  gather(gather, *this);
  std::ranges::stable_sort(fields, {}, [](const Widget* field) { return field->rect().y; });
  // Those beside each other are one line, though not all begin at the same height.
  for (auto line = fields.begin(); line != fields.end();) {
    const int middle = (*line)->rect().center().y;
    const auto next = std::find_if(line, fields.end(), [=](const Widget* f) { return f->rect().y > middle; });
    std::stable_sort(line, next, [](const Widget* a, const Widget* b) { return a->rect().x < b->rect().x; });
    line = next;
  }
  return fields;
}

bool WindowWidget::stepThroughFields(int step) {
  const std::vector<Widget*> fields = fieldsInReadingOrder();
  if (fields.empty()) return false;
  const auto count = std::ssize(fields);
  const auto at = std::ranges::find_if(fields, &Widget::hasKeys) - fields.begin();
  const auto to = at == count ? (step > 0 ? 0 : count - 1) : (at + step + count) % count;
  fields[static_cast<std::size_t>(to)]->focus(FocusReason::Keyboard);
  return true;
}

void WindowWidget::stayOverOpener() {
  auto* opener = dynamic_cast<WindowWidget*>(root().focusedChild());
  if (opener && opener != this) opener->dialogs_.emplace_back(this);
}

void WindowWidget::onFocusChange(bool focused, FocusReason) {
  if (focused) raiseWithDialogs();
}

void WindowWidget::raiseWithDialogs() {
  raise();
  std::erase_if(dialogs_, [](const Weak<WindowWidget>& dialog) { return !dialog; });
  for (const Weak<WindowWidget>& dialog : std::vector(dialogs_)) dialog->raiseWithDialogs();
}

bool WindowWidget::onDragEnter(Point point) {
  removeAnchors();
  grip_ = point - position();
  return true;
}

void WindowWidget::onDragMove(Point point, Point) {
  const Rect own = rect();
  const Point wanted = point - grip_;
  if (!parent()) return setPosition(wanted);
  const Rect room = parent()->rect();
  setPosition({keptIn(wanted.x, own.width, room.x, room.width), keptIn(wanted.y, own.height, room.y, room.height)});
}

void showOnTop(Widget& window, Widget* field) {
  auto* dialog = dynamic_cast<WindowWidget*>(&window);
  const bool isQuestion = dialog && dialog->isQuestion();
  const InputRouter& router = InputRouter::the();
  if (isQuestion) dialog->clicksFrom_ = clockMillis() + kDeafMs;
  if (isQuestion && !router.isInputHeard()) dialog->ignoreKeysForNow();
  window.show();
  window.raise();
  for (Widget* inner = field; inner && inner != &window; inner = inner->parent())
    needed(inner->parent()).focusChild(inner, FocusReason::Active);
  const bool isWriting = router.isLineBegun() && !router.isClickLatest();
  const bool takesKeys = router.isInputHeard() || !(isQuestion ? router.isMainViewSeen() : isWriting);
  if (isQuestion) window.setFocusable(takesKeys);  // nor does a click on it take them
  if (takesKeys) window.focus();
}

void WindowWidget::onDestroy() {
  const Value given = std::exchange(hotkeyBlock_, Value(false));
  try {
    const Value block = given.plain();
    if (Object* object = block.object())
      object->call("release");
    else if (Callable* release = block.record().get("release").callable())
      release->call({});
  } catch (const std::exception& failure) {
    reportFailure("hotkeyBlock", failure);
  }
}

}  // namespace qn
