#pragma once

#include <source_location>
#include <unordered_map>

namespace qn {

class Counted;

/// For tests that look for leaks: the objects, handlers, pictures and waiting events that were made since `begin` and
/// are still there. Until then it notes nothing.
class Census {
 public:
  /// Events have the place in the code that has scheduled them.
  using Living = std::unordered_map<const Counted*, std::source_location>;

  static void begin() {
    if (!living_) living_ = new Living;
  }
  static Living living() { return living_ ? *living_ : Living(); }

  static void note(const Counted* made, std::source_location place = {}) {
    if (living_) [[unlikely]]
      (*living_)[made] = place;
  }
  static void forget(const Counted* ended) {
    if (living_) [[unlikely]]
      living_->erase(ended);
  }

 private:
  static inline Living* living_ = nullptr;
};

}  // namespace qn
