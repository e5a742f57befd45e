#pragma once

#include <cstdint>

namespace qn {

/// What the graphics driver, or a practice world in the same process, takes of this thread, so that measuring can tell
/// it from the client's own work. Time in which other programs run is no part of either. Blocks do not nest.
///
///     ForeignTime measured;   // until the end of the block
class ForeignTime {
 public:
  ForeignTime() : start_(threadMicros()) {}
  ~ForeignTime() { total_ += threadMicros() - start_; }
  ForeignTime(const ForeignTime&) = delete;
  ForeignTime& operator=(const ForeignTime&) = delete;

  /// The program's own work since its start, in microseconds.
  static std::int64_t ownMicros() { return threadMicros() - total_; }

 private:
  static std::int64_t threadMicros();
  static inline std::int64_t total_ = 0;
  std::int64_t start_;
};

}  // namespace qn
