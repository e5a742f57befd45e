#pragma once

#include <cstdint>

namespace qn {

/// A simulated clock for tests. While one exists, the program's clock stands still as long as there is work, and jumps
/// to the next timer where the event loop would sleep. So an hour takes moments, and a busy machine changes nothing.
/// The wall clock (unixTime) follows.
class HeldClock {
 public:
  HeldClock();
  ~HeldClock();
  HeldClock(const HeldClock&) = delete;

  static bool isHeld();
  /// Moves a held clock forward, and runs nothing.
  static void skip(std::int64_t micros);
  /// As when the computer has slept, or its clock is put right.
  static void moveWallClock(std::int64_t seconds);
};

/// Exists while the loop waits for another thread or process. A held clock then runs in real time instead of jumping.
class OutsideWork {
 public:
  OutsideWork() { ++count_; }
  OutsideWork(const OutsideWork&) : OutsideWork() {}
  ~OutsideWork() { --count_; }

  static bool isAwaited() { return count_ > 0; }

 private:
  static inline int count_ = 0;  // on the loop's thread only
};

/// Real microseconds, which a held clock does not affect: for time-outs on long work.
std::int64_t realMicros();

}  // namespace qn
