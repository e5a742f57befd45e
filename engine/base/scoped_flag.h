#pragma once

#include <utility>

namespace qn {

/// Sets a value until the end of the scope, also when something throws.
template <class T>
class ScopedValue {
 public:
  ScopedValue(T& place, T value) : place_(place), before_(std::exchange(place, std::move(value))) {}
  ScopedValue(const ScopedValue&) = delete;
  ScopedValue& operator=(const ScopedValue&) = delete;
  ~ScopedValue() { place_ = std::move(before_); }

 private:
  T& place_;
  T before_;
};

/// Handlers read such a flag to tell a control that the code sets from one that the player changes.
class ScopedFlag : public ScopedValue<bool> {
 public:
  explicit ScopedFlag(bool& flag) : ScopedValue(flag, true) {}
};

}  // namespace qn
