#pragma once

#include <cstdint>
#include <string>

#include "engine/base/profile_scope.h"

namespace qn {

/// Profiling results of the probes since the last resume. It starts paused, and its memory is bounded: up to a thousand
/// names for each kind of work, and the latest slow entries.
///
/// Texts are tables for a font of fixed width; when not `pretty`, their columns are parted by "|" and have no heading.
class Statistics {
 public:
  static constexpr int kSlowMillis = 10;  // from here on, work is kept among the slow entries

  /// Begins anew.
  static void resume();
  static void pause() { ProfileScope::isOn_ = false; }

  /// Those that took the most time, with all that they called.
  static std::string report(Work work, std::size_t most, bool pretty);
  /// The latest that took at least so long, newest first. Each names the slow script inside it.
  static std::string slowEntries(Work work, std::size_t most, int leastMillis, bool pretty);

  // The event loop tells these, also during a pause.

  static void countTurn(std::int64_t sleptMicros) { ++turns_, slept_ += sleptMicros; }
  static std::int64_t turns() { return turns_; }
  /// The share of the time since the reset in which the loop had nothing to do.
  static double sleepShare();
  static void resetSleepTime();

 private:
  static inline std::int64_t turns_ = 0, slept_ = 0, sleepSince_ = 0;
};

}  // namespace qn
