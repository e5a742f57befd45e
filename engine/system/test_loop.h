#pragma once

#include <functional>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"

namespace qn {

/// Turns the event loop until this holds; false when it does not in that time.
inline bool turnUntil(const std::function<bool()>& holds, std::int64_t longestMs = 60'000) {
  const std::int64_t end = freshMillis() + longestMs;
  while (!holds() && freshMillis() < end) EventLoop::the().turn(10);
  return holds();
}

/// Runs the clock forward without waiting: timers fire in their order, and sockets within the program are served.
inline void passTime(std::int64_t ms) {
  const HeldClock held;
  const std::int64_t end = freshMillis() + ms;
  do EventLoop::the().turn(end - freshMillis());
  while (freshMillis() < end);
}

}  // namespace qn
