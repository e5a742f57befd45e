/*
 * Deletes a counted object at once when no CallStack is open, and otherwise queues it for sweep,
 * which deletes those still without references.
 */
#include "engine/base/counted.h"

#include <stdexcept>
#include <vector>

#include "engine/base/census.h"

namespace qn {

namespace {
std::vector<const Counted*>& graves() {
  static auto* graves = new std::vector<const Counted*>;
  return *graves;
}
}  // namespace

void detail::throwGone() { throw std::runtime_error("the object is not there any more"); }

void Counted::bury(const Counted* dead) {
  if (CallStack::depth_ == 0) {
    CallStack whileItsMembersGo;
    Census::forget(dead);
    delete dead;
    return;
  }
  // In the queue twice, it would be deleted twice.
  if (dead->buried_) return;
  dead->buried_ = true;
  graves().push_back(dead);
  CallStack::waiting_ = true;
}

void CallStack::sweep() {
  // Objects released during these deletions join the same queue.
  ++depth_;
  // The index, and the size read anew on each pass, matter: a deletion may push further objects
  // and move the vector's storage.
  for (std::size_t i = 0; i < graves().size(); ++i) {
    const Counted* dead = graves()[i];
    dead->buried_ = false;
    if (dead->count_ > 0) continue;  // it was referenced again meanwhile
    Census::forget(dead);
    delete dead;
  }
  graves().clear();
  waiting_ = false;
  --depth_;
}

}  // namespace qn
