#pragma once

#include <cstdint>

#include "engine/things/thing_record.h"

namespace qn {

/// Which phase of an animation shows, and for how long yet.
struct CurrentPhase {
  int phase = 0;
  std::int64_t left = kForever;  // milliseconds
  static constexpr std::int64_t kForever = 1'000'000'000;
};

/// An endless animation at a moment of the clock. `plainMs`: for each phase where the data do not say it; `speed`: as
/// many times as fast.
CurrentPhase phaseAt(const ThingFrames& frames, std::int64_t now, int plainMs, double speed = 1);
/// How long an animation takes from its first phase to its end.
std::int64_t durationOf(const ThingFrames& frames, int plainMs);

}  // namespace qn
