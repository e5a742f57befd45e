/*
 * Reads the calling thread's processor time, which stands still while it sleeps.
 */
#include "engine/base/foreign_time.h"

#include <ctime>

namespace qn {

std::int64_t ForeignTime::threadMicros() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return std::int64_t{now.tv_sec} * 1'000'000 + now.tv_nsec / 1000;
}

}  // namespace qn
