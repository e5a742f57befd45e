#pragma once

#include <utility>

namespace qn {

/// Sets a flag until the end of the scope, also when something throws. Handlers read it to tell a control that the code
/// sets from one that the player changes.
class ScopedFlag {
 public:
  explicit ScopedFlag(bool& flag) : flag_(flag), before_(std::exchange(flag, true)) {}
  ScopedFlag(const ScopedFlag&) = delete;
  ScopedFlag& operator=(const ScopedFlag&) = delete;
  ~ScopedFlag() { flag_ = before_; }

 private:
  bool& flag_;
  bool before_;
};

}  // namespace qn
