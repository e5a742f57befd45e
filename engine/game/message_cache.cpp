/*
 * Looks up the latest message of a kind, and replays the login's messages, in the order they came,
 * to handlers connected during catchUp(), until endLogin() drops them.
 */
#include "engine/game/message_cache.h"

namespace qn {

const void* MessageCache::latest(const MessageKind& kind) const {
  const auto found = latest_.find(&kind);
  return found == latest_.end() ? nullptr : found->second.get();
}

void MessageCache::catchUp(const std::function<void()>& connecting) {
  CallStack stack;
  ListenerRecorder listeners;
  connecting();
  const std::vector<ListenerRecorder::Listener> late = listeners.all();
  if (late.empty()) return;
  // Loops over a copy, since a handler that ends the login empties login_.
  for (const Kept& message : std::vector(login_)) {
    for (const auto& [kind, slot] : late) {
      if (kind != message.kind || !slot->isConnected()) continue;
      try {
        if (slot->run({kind, message.body.get()})) break;
      } catch (const std::exception& failure) {
        reportFailure(kind->name, failure);
      }
    }
  }
}

void MessageCache::endLogin() {
  isLoginOver_ = true;
  login_ = {};
}

}  // namespace qn
