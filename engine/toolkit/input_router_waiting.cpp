#include <algorithm>

#include "engine/base/clock.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/text_edit.h"

// Windows that open by themselves wait for the keys while the player writes.

namespace qn {

namespace {

constexpr int kTypingMs = 600;

}  // namespace

bool InputRouter::isLineBegun() const {
  const auto* field = dynamic_cast<const TextEdit*>(focusedWidget());
  if (!field || field->text().empty() || field->text() == leftByEnter_) return false;
  constexpr int kLongestPause = 3000;  // in what is written in a window; a line of the chat has time
  return !isInWindow(*field) || (field == typedInto_.get() && clockMillis() - typedTime_ < kLongestPause);
}

bool InputRouter::isWriting() const {
  if (inputDepth_ > 0 || !typedInto_ || typedInto_.get() != focusedWidget()) return false;
  return isLineBegun() || clockMillis() - typedTime_ < kTypingMs;
}

bool InputRouter::isHoldingKeys() const { return inputDepth_ == 0 && !heldKeys_.empty(); }

bool InputRouter::isResting() const {
  return heldKeys_.empty() && clockMillis() - inputTime_ >= kTypingMs && !isLineBegun() && !isWriting();
}

void InputRouter::noteSentLine() {
  const Widget* line = typedInto_.get();
  if (!line || isInWindow(*line)) return endWriting();
  leftByEnter_ = line->text();  // the next line of the chat may follow
  typedTime_ = clockMillis();
}

void InputRouter::endWriting() {
  typedInto_ = {};
  typedTime_ = 0;
}

void InputRouter::askForKeys(Widget& question) {
  connect(this, question.focusChanged, [this](Widget& asked, bool hasKeys, FocusReason) {
    if (!hasKeys && asked.isShown()) focusWhenResting(asked);
  });
  focusWhenResting(question);
}

void InputRouter::focusWhenResting(Widget& window) {
  constexpr int kBetweenLooksMs = 100;
  waiting_.emplace_back(&window);
  if (!untilRest_)
    untilRest_ = cycleEvent(
        this, [this] { serveWaiting(); }, kBetweenLooksMs);
  serveWaiting();
}

void InputRouter::serveWaiting() {
  const Widget* next = highestWaiting();
  if (!next && untilRest_) std::exchange(untilRest_, nullptr)->cancel();
  // Under a window that the player has turned to, they go on waiting.
  const Widget* focused = root().focusedChild_;
  if (next && isResting() && (!focused || root().childPosition(focused) < root().childPosition(next))) focusWaiting();
}

bool InputRouter::focusWaiting() {
  const Ref<Widget> next = inputDepth_ > 0 ? nullptr : highestWaiting();
  if (!next) return false;
  std::erase_if(waiting_, [&](const Weak<Widget>& window) { return window.get() == next.get(); });
  next->focus(FocusReason::Active);
  return true;
}

Widget* InputRouter::highestWaiting() {
  std::erase_if(waiting_, [](const Weak<Widget>& window) { return !window || !window->isVisible(); });
  const auto height = [](const Weak<Widget>& window) { return root().childPosition(window.get()); };
  const auto highest = std::ranges::max_element(waiting_, {}, height);
  return highest == waiting_.end() ? nullptr : highest->get();
}

Widget* InputRouter::windowOverFocus() const {
  for (auto window = root().children_.rbegin(); window != root().children_.rend(); ++window) {
    if (window->get() == root().focusedChild_) return nullptr;
    if ((*window)->isShown() && (*window)->isDraggable()) return window->get();
  }
  return nullptr;
}

bool InputRouter::isTypingOutside(const Widget& window) const {
  const Widget* field = typedInto_.get();
  const bool isInside = field && (field == &window || field->isInside(&window));
  return !isInside && typedTime_ > 0 && clockMillis() - typedTime_ < kTypingMs;
}

}  // namespace qn
