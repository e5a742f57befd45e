/*
 * Deletes unreferenced objects at once when no CallStack is active, and otherwise queues them for
 * the sweep.
 */
#include "engine/base/ref_counted.h"

#include <stdexcept>
#include <vector>

#include "engine/base/census.h"

namespace qn {

namespace {
std::vector<const RefCounted*>& deletionQueue() {
  static auto* deletionQueue = new std::vector<const RefCounted*>;
  return *deletionQueue;
}
}  // namespace

void detail::throwGone() { throw std::runtime_error("the object is not there any more"); }

void RefCounted::deleteLater(const RefCounted* dead) {
  if (CallStack::depth_ == 0) {
    CallStack whileItsMembersGo;
    Census::forget(dead);
    delete dead;
    return;
  }
  // An object can be referenced again and released again while it waits; a second entry would
  // delete it twice.
  if (dead->isQueued_) return;
  dead->isQueued_ = true;
  deletionQueue().push_back(dead);
  CallStack::waiting_ = true;
}

void CallStack::sweep() {
  // Objects released during these deletions join the same queue.
  ++depth_;
  // By index, because deletions may append to the queue and move its storage.
  for (std::size_t i = 0; i < deletionQueue().size(); ++i) {
    const RefCounted* dead = deletionQueue()[i];
    // Cleared before the count is checked, so a revived object can be queued anew.
    dead->isQueued_ = false;
    if (dead->count_ > 0) continue;  // it was referenced again meanwhile
    Census::forget(dead);
    delete dead;
  }
  deletionQueue().clear();
  waiting_ = false;
  --depth_;
}

}  // namespace qn
