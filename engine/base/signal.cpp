/*
 * Keeps the handlers of a signal as a singly linked list of counted slots, in calling order. The
 * first slot alone knows the last one and the number of additions until the next sweep, so a new
 * head must take over both. Slots end by a flag and are unlinked by dropEnded, which an emission
 * in progress survives. What scripts and layouts assign is marked, is replaced as a group and can
 * hide the other handlers while one of it is connected.
 */
#include "engine/base/signal.h"

#include "engine/base/census.h"
#include "engine/base/log.h"

namespace qn {

std::vector<Ref<Callable>> handlersOf(const Value& value) {
  const Value given = value.plain();
  auto handlers = fromValue<std::vector<Ref<Callable>>>(given.isList() ? given : List{given});
  // Null references drop out here, so an empty result means that there is no handler.
  std::erase(handlers, nullptr);
  return handlers;
}

namespace {

Value noneOneOrList(List handlers) {
  if (handlers.empty()) return {};
  if (handlers.size() == 1) return handlers[0];
  return handlers;
}

}  // namespace

void SlotList::dropEnded() {
  // A removed slot keeps its `next` link, so that an emission in progress can go on from it.
  Slot* last = nullptr;
  std::uint32_t count = 0;
  for (Ref<Slot>* link = &first_; *link;) {
    if ((*link)->isConnected()) {
      last = link->get();
      link = &last->next_;
      ++count;
    } else {
      *link = Ref<Slot>((*link)->next_);
    }
  }
  if (!first_) return;
  first_->last_ = last;
  // With four survivors, the next four additions count down to zero and the fifth sweeps again.
  first_->addsUntilSweep_ = count;  // so that many additions cost one walk, not a walk each
}

void SlotList::add(Ref<Slot> slot, bool front) {
  Census::note(slot.get());
  slot->front_ = front;
  if (first_ && first_->addsUntilSweep_-- == 0) dropEnded();
  if (!first_) {
    slot->last_ = slot.get();
    first_ = std::move(slot);
  } else if (front) {
    // The new head takes over the end and the countdown before first_ is moved away. Slots in
    // front stay together at the head, the newest first; raiseFront relies on that when it looks
    // at the first slot alone.
    slot->last_ = first_->last_;
    slot->addsUntilSweep_ = first_->addsUntilSweep_;
    slot->next_ = std::move(first_);
    first_ = std::move(slot);
  } else {
    Slot* const before = std::exchange(first_->last_, slot.get());
    before->next_ = std::move(slot);
  }
}

bool SlotList::remove(const Callable* handler, const Class* only) {
  bool isFound = false;
  for (Slot* slot = first_.get(); slot && !(isFound && handler); slot = slot->next_.get()) {
    if (!slot->isConnected() || slot->only_ != only) continue;
    const Ref<Callable> given = slot->given();
    // Without a handler, all that are not written in C++ go.
    if (handler ? given->identity() != handler->identity() : given == slot) continue;
    slot->disconnect();
    isFound = true;
  }
  if (isFound) dropEnded();
  return isFound;
}

void SlotList::clear() {
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get()) slot->disconnect();
  dropEnded();
}

void SlotList::end() {
  // Unlike clear, this also silences a slot that a script has kept to call itself, since isAlive
  // turns false.
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get()) slot->senderEnded_ = true;
  dropEnded();
}

void SlotList::assign(const std::vector<Ref<Slot>>& slots, const Class* only) {
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get())
    if (slot->assigned_ && slot->only_ == only) slot->disconnect();
  dropEnded();
  for (const Ref<Slot>& slot : slots) {
    slot->assigned_ = true;
    slot->only_ = only;
    add(slot, false);
  }
}

Value SlotList::assigned(const Class* only) const {
  List handlers;
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get())
    if (slot->isConnected() && slot->assigned_ && slot->only_ == only) handlers.push_back(slot->given());
  return noneOneOrList(std::move(handlers));
}

void SignalBase::replaceWith(const std::vector<Ref<Slot>>& slots) {
  // Marked before assign adds the new slots, which therefore stay visible. The marks remain, but
  // hidesOthers ignores them once no assigned slot is connected.
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get()) slot->hidden_ = true;
  assign(slots);
  mayHide_ = true;
}

bool SignalBase::hasAssigned() const {
  for (const Slot* slot = first_.get(); slot; slot = slot->next_.get())
    if (slot->assigned_ && slot->isConnected()) return true;
  return false;
}

Value SignalBase::handlers() const {
  const bool hidesOthers = this->hidesOthers();
  List handlers;
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get())
    if (slot->isConnected() && !(hidesOthers && slot->hidden_)) handlers.push_back(slot->given());
  return noneOneOrList(std::move(handlers));
}

void reportFailure(const char* signal, const std::exception& failure) { error("{}: {}", signal, failure.what()); }

}  // namespace qn
