#include <algorithm>
#include <limits>

#include "engine/base/clock.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/text_edit.h"

// Who has the keys when a window opens.
//
// What the player opens gets them at once. What opens by itself leaves them to him while he uses them: while he holds a
// key, presses one after the other, or writes. It gets them once, as soon as he pauses; a click settles that they stay
// where he has clicked. Only a question that needs an answer gets them again, unless he has clicked into a field of the
// game's screen: in the chat's line he talks for as long as he likes.

namespace qn {

namespace {

constexpr int kPauseMs = 600;      // longer than between two steps, letters or lines
constexpr int kThinkingMs = 3000;  // from a click into a field to its first letter, or elsewhere to the next key
constexpr int kCallingMs = 1500;   // within which a click opens a window, also by way of the server

}  // namespace

// What the player does

void InputRouter::noteKey(int key, int modifiers) {
  if (key >= KeyCtrlCmd && key <= KeyShift) return;  // it belongs to another key, or to a click
  hasBegunField_ = false;
  auto* field = dynamic_cast<TextEdit*>(focusedWidget());
  const bool hasText = field && !field->text().empty();
  filledField_ = Weak<Widget>(hasText ? field : nullptr);
  if (isEnter(key) && !hasText) return;  // it may be meant for the window that waits
  down_[key].isInUse = true;
  // A single key may have called a window, as may Enter in one, and any letter with Ctrl.
  const std::int64_t now = clockMillis();
  const bool isCall = modifiers & ~ShiftModifier && key >= KeyA && key <= KeyZ;
  if (isCall) callsUntil_ = now + kCallingMs;
  const bool isLineSent = isEnter(key) && !windowOf(*field)->isDraggable();  // in the chat: the next one may follow
  isKeyRun_ = isLineSent || (now - keyTime_ < kPauseMs && !isCall);
  keyTime_ = now;
}

/// A text may also be pasted. Enter ends it, unless it stands there as a line break or has just led into the field.
/// With any other key he does something else meanwhile, or has brought back a line that he has said, and writes on. In
/// a field that he has emptied he begins anew.
void InputRouter::noteUse(int key, Widget* taker) {
  auto* field = dynamic_cast<TextEdit*>(focusedWidget());
  const bool isTaken = dynamic_cast<TextEdit*>(taker), hasText = field && !field->text().empty();
  if (isEnter(key) && !isTaken) {
    if (!hasBegunField_) endWriting();
  } else if (field && field == filledField_.get() && !hasText) {
    beginWriting(*field);
  } else if (isTaken) {
    noteText(taker);
  } else if (hasText) {
    typedInto_ = Weak<Widget>(field);
  }
  updateActive();
}

void InputRouter::noteText(Widget* taker) {
  typedInto_ = Weak<Widget>(taker);
  writesUntil_ = std::max(writesUntil_, clockMillis() + kPauseMs);
  callsUntil_ = 0;
}

/// By a click, or by the key that leads to the chat's line.
void InputRouter::beginWriting(Widget& field) {
  typedInto_ = Weak<Widget>(&field);
  writesUntil_ = clockMillis() + kThinkingMs;
  callsUntil_ = 0;
  hasBegunField_ = true;
}

void InputRouter::turnTo(Widget* field) {
  clickTime_ = clockMillis();
  callsUntil_ = clickTime_ + kCallingMs;
  writesUntil_ = 0;
  if (field) beginWriting(*field);
  const bool isInGame = field && !windowOf(*field)->isDraggable();
  if (field && !isInGame) writesUntil_ = std::numeric_limits<std::int64_t>::max();  // as long as that window is open
  std::erase_if(waiting_, [&](const Waiting& window) { return isInGame || !window.isQuestion; });
  for (Waiting& question : waiting_) question.from = clickTime_ + kThinkingMs;
}

void InputRouter::endWriting() {
  typedInto_ = {};
  writesUntil_ = 0;
}

bool InputRouter::isWriting() const {
  const auto* field = dynamic_cast<const TextEdit*>(typedInto_.get());
  if (inputDepth_ > 0 || !field || field != focusedWidget() || !field->isEditable()) return false;
  return clockMillis() >= callsUntil_ && (!field->text().empty() || clockMillis() < writesUntil_);
}

bool InputRouter::isUsingKeys() const {
  if (inputDepth_ > 0) return false;
  return std::ranges::any_of(down_, [](const auto& held) { return held.second.isInUse; }) ||
         (isKeyRun_ && clockMillis() - keyTime_ < kPauseMs) || isWriting();
}

bool InputRouter::isTypingOutside(const Widget& window) const {
  const Widget* field = typedInto_.get();
  const bool isInside = field && (field == &window || field->isInside(&window));
  return !isInside && clockMillis() < writesUntil_;
}

// The windows that wait

void InputRouter::askForKeys(Widget& question) {
  std::erase_if(waiting_, [&](const Waiting& other) { return other.window.get() == &question; });
  wait({Weak<Widget>(&question), true});
}

void InputRouter::focusWhenResting(Widget& window) {
  const auto isSame = [&](const Waiting& other) { return other.window.get() == &window; };
  if (std::ranges::none_of(waiting_, isSame)) wait({Weak<Widget>(&window)});
}

void InputRouter::wait(Waiting window) {
  constexpr int kBetweenLooksMs = 100;
  waiting_.push_back(std::move(window));
  if (!untilRest_)
    untilRest_ = cycleEvent(
        this, [this] { serveWaiting(); }, kBetweenLooksMs);
  serveWaiting();
}

void InputRouter::serveWaiting() {
  const Waiting* next = highestWaiting();
  if (!next && untilRest_) std::exchange(untilRest_, nullptr)->cancel();
  if (!next || isUsingKeys() || clockMillis() < next->from) return;
  // Under a window that the player has turned to, they go on waiting.
  const Widget* focused = root().focusedChild_;
  if (!focused || root().childPosition(focused) < root().childPosition(next->window.get())) focusWaiting();
}

bool InputRouter::focusWaiting() {
  const Waiting* highest = inputDepth_ > 0 ? nullptr : highestWaiting();
  if (!highest) return false;
  const Ref<Widget> next(highest->window.get());
  next->focus(FocusReason::Active);
  return true;
}

InputRouter::Waiting* InputRouter::highestWaiting() {
  std::erase_if(waiting_, [](const Waiting& each) { return !each.window || !each.window->isVisible(); });
  const auto height = [](const Waiting& each) { return root().childPosition(each.window.get()); };
  const auto highest = std::ranges::max_element(waiting_, {}, height);
  return highest == waiting_.end() ? nullptr : &*highest;
}

void InputRouter::noteFocus() {
  const Widget* focused = root().focusedChild_;
  std::erase_if(waiting_, [&](const Waiting& each) { return !each.isQuestion && each.window.get() == focused; });
}

Widget* InputRouter::windowOverFocus() const {
  for (auto window = root().children_.rbegin(); window != root().children_.rend(); ++window) {
    if (window->get() == root().focusedChild_) return nullptr;
    if ((*window)->isShown() && (*window)->isDraggable()) return window->get();
  }
  return nullptr;
}

}  // namespace qn
