#pragma once

namespace qn {

/// For tests that follow addresses made up at random, or must take the same course in every run.
struct WebOutage {
  /// Every web request fails at once, before its host is looked up.
  static inline bool isOn = false;
};

}  // namespace qn
