#pragma once

#include <cstdint>

namespace qn {

/// For tests. While one exists, the program's clock stands still as long as there is work, and jumps to the next timer
/// where the event loop would sleep. So an hour takes moments, and a busy machine changes nothing. The wall clock
/// (unixTime) follows.
class HeldClock {
 public:
  HeldClock();
  ~HeldClock();
  HeldClock(const HeldClock&) = delete;

  static bool isHeld();
  /// Moves a held clock forward, and runs nothing.
  static void skip(std::int64_t micros);
};

/// The loop waits for another thread or program while one exists, so a held clock must not jump: it keeps the real
/// pace.
class OutsideWork {
 public:
  OutsideWork() { ++count_; }
  OutsideWork(const OutsideWork&) : OutsideWork() {}
  ~OutsideWork() { --count_; }

  static bool isAwaited() { return count_ > 0; }

 private:
  static inline int count_ = 0;  // on the loop's thread only
};

/// Microseconds that no test holds or skips: for what cuts off work that takes too long.
std::int64_t realMicros();

}  // namespace qn
