#pragma once

#include <deque>
#include <functional>
#include <stdexcept>

#include "engine/base/signal.h"

namespace qn::practice {

/// Thrown to reject a player's request; he is sent its text.
class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// An event that every handler gets. None can stop it: a failing one is logged and the next runs.
template <class... A>
class Hook {
 public:
  void add(std::function<void(A...)> handler) { handlers_.push_back(std::move(handler)); }
  void operator()(A... arguments) const {
    CallStack stack;
    for (std::size_t i = 0; i < handlers_.size(); ++i) try {
        handlers_[i](arguments...);
      } catch (const std::exception& failure) {
        reportFailure("a hook of the practice world", failure);
      }
  }

 private:
  // A deque, so that a running handler stays valid when it adds another.
  std::deque<std::function<void(A...)>> handlers_;
};

/// An event before an action. The first handler that returns true has handled it, and the default action is skipped;
/// one that throws a Refusal forbids it.
template <class... A>
class Claim {
 public:
  void add(std::function<bool(A...)> handler) { handlers_.push_back(std::move(handler)); }
  [[nodiscard]] bool operator()(A... arguments) const {
    CallStack stack;
    for (std::size_t i = 0; i < handlers_.size(); ++i)
      if (handlers_[i](arguments...)) return true;
    return false;
  }

 private:
  std::deque<std::function<bool(A...)>> handlers_;
};

}  // namespace qn::practice
