#pragma once

namespace qn::lua {

/// A guard against runaway recursion, for one call from C++ into a script's function.
///
/// A handler that raises its own signal again would overflow the stack. So a call that is nested too deeply fails, and
/// the handlers that led there are not entered again until they have returned: otherwise one that raises its signal
/// twice would take exponential time.
class RecursionGuard {
 public:
  /// Throws when it lies too deep.
  explicit RecursionGuard(const void* function);
  ~RecursionGuard();
  RecursionGuard(const RecursionGuard&) = delete;
  RecursionGuard& operator=(const RecursionGuard&) = delete;

  /// Whether the function must not run this time.
  bool isCutOff() const { return isCutOff_; }

 private:
  bool isCutOff_;
};

}  // namespace qn::lua
