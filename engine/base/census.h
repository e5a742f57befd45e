#pragma once

#include <source_location>
#include <unordered_map>

namespace qn {

class RefCounted;

/// For leak tests: tracks the objects, handlers, pictures and pending events that were created since `begin` and still
/// exist. It does nothing before `begin`.
class Census {
 public:
  /// An event maps to the source location that scheduled it.
  using Living = std::unordered_map<const RefCounted*, std::source_location>;

  static void begin() {
    if (!living_) living_ = new Living;
  }
  static Living living() { return living_ ? *living_ : Living(); }

  static void note(const RefCounted* made, std::source_location place = {}) {
    if (living_) [[unlikely]]
      (*living_)[made] = place;
  }
  static void forget(const RefCounted* ended) {
    if (living_) [[unlikely]]
      living_->erase(ended);
  }

 private:
  static inline Living* living_ = nullptr;
};

}  // namespace qn
