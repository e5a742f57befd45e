#include "engine/base/signal.h"

#include "engine/base/census.h"
#include "engine/base/log.h"

namespace qn {

bool Slot::isConnected() const { return !ended_ && (owner_ || !owner_.wasSet()) && (code_ || !code_.wasSet()); }

std::vector<Ref<Callable>> handlersOf(const Value& value) {
  const Value given = value.plain();
  auto handlers = fromValue<std::vector<Ref<Callable>>>(given.isList() ? given : List{given});
  std::erase(handlers, nullptr);
  return handlers;
}

void SlotList::dropEnded() {
  // A removed slot keeps its `next` link, so that an emission in progress can go on from it.
  for (Ref<Slot>* link = &first_; *link;) {
    if ((*link)->isConnected())
      link = &(*link)->next_;
    else
      *link = Ref<Slot>((*link)->next_);
  }
}

void SlotList::add(Ref<Slot> slot, bool front) {
  Census::note(slot.get());
  dropEnded();
  Ref<Slot>* link = &first_;
  while (!front && *link) link = &(*link)->next_;
  slot->next_ = *link;
  *link = std::move(slot);
}

void SlotList::clear(const Class* only) {
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get())
    if (slot->only_ == only) slot->disconnect();
  dropEnded();
}

bool SlotList::remove(const Callable* handler, const Class* only) {
  if (!handler) return false;
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get()) {
    if (!slot->isConnected() || slot->only_ != only || slot->given()->identity() != handler->identity()) continue;
    slot->disconnect();
    dropEnded();
    return true;
  }
  return false;
}

Value SlotList::handlers(const Class* only) const {
  List handlers;
  for (Slot* slot = first_.get(); slot; slot = slot->next_.get())
    if (slot->isConnected() && slot->only_ == only) handlers.push_back(slot->given());
  if (handlers.empty()) return {};
  if (handlers.size() == 1) return handlers[0];
  return handlers;
}

void reportFailure(const char* signal, const std::exception& failure) { error("{}: {}", signal, failure.what()); }

}  // namespace qn
