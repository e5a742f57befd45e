#pragma once

#include <cstdint>

namespace qn {

/// What the graphics driver takes of this thread, so that measuring can tell it from the program's own work. Time in
/// which other programs run is no part of either.
///
///     DriverTime measured;   // until the end of the block
class DriverTime {
 public:
  DriverTime() : start_(threadMicros()) {}
  ~DriverTime() { total_ += threadMicros() - start_; }
  DriverTime(const DriverTime&) = delete;
  DriverTime& operator=(const DriverTime&) = delete;

  /// The program's own work since its start, in microseconds.
  static std::int64_t ownMicros() { return threadMicros() - total_; }

 private:
  static std::int64_t threadMicros();
  static inline std::int64_t total_ = 0;
  std::int64_t start_;
};

}  // namespace qn
