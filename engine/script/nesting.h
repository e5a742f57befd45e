#pragma once

namespace qn::lua {

/// One call of a script's function from C++, among those that are running.
///
/// A handler that raises its own signal again would go on until the stack ends. So a call that lies too deep fails, and
/// the handlers that led there are not entered again until they have returned: one that raises its signal twice would
/// otherwise come to that depth on more ways than can be waited for.
class Nesting {
 public:
  /// Throws when it lies too deep.
  explicit Nesting(const void* function);
  ~Nesting();
  Nesting(const Nesting&) = delete;
  Nesting& operator=(const Nesting&) = delete;

  /// Whether the function must not run this time.
  bool isCutOff() const { return isCutOff_; }

 private:
  bool isCutOff_;
};

}  // namespace qn::lua
