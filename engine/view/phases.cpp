#include "engine/view/phases.h"

#include <algorithm>

namespace qn {
namespace {

/// The mean of the shortest and longest duration, so that all things of a type stay in step without any state.
std::int64_t phaseMs(const ThingFrames& frames, std::size_t phase, int plainMs) {
  const auto& times = frames.timing.value.phases;
  if (phase >= times.size()) return plainMs;
  return std::max((times[phase].shortest + times[phase].longest) / 2, 1);
}

}  // namespace

std::int64_t durationOf(const ThingFrames& frames, int plainMs) {
  std::int64_t total = 0;
  for (std::size_t phase = 0; phase < frames.phases; ++phase) total += phaseMs(frames, phase, plainMs);
  return total;
}

CurrentPhase phaseAt(const ThingFrames& frames, std::int64_t now, int plainMs, double speed) {
  if (frames.phases < 2 || !(speed > 0)) return {};
  if (speed != 1) {
    CurrentPhase phase = phaseAt(frames, static_cast<std::int64_t>(static_cast<double>(now) * speed), plainMs);
    phase.left = static_cast<std::int64_t>(std::clamp(static_cast<double>(phase.left) / speed, 1.0, 1e9));
    return phase;
  }
  std::int64_t left = now % durationOf(frames, plainMs);
  for (std::size_t phase = 0;; ++phase) {
    const std::int64_t ms = phaseMs(frames, phase, plainMs);
    if (left < ms) return {static_cast<int>(phase), ms - left};
    left -= ms;
  }
}

}  // namespace qn
