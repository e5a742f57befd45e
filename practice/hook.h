#pragma once

#include <deque>
#include <functional>
#include <stdexcept>

#include "engine/base/signal.h"

namespace qn::practice {

/// What a player wants and cannot have: he is told why.
class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Something happens, and every handler hears it. None can stop it: a failing one is logged and the next runs.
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
  std::deque<std::function<void(A...)>> handlers_;  // which stay in their places when one adds another
};

/// Something is about to be done. The first handler that answers true has dealt with it, and the usual does not
/// happen; one that throws a Refusal forbids it.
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
