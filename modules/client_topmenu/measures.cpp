/*
 * Turns a ping and the extremes of the frame rate into text for display. A bound belongs to the
 * higher level: 499 is medium, 500 is high.
 */
#include "modules/client_topmenu/measures.h"

#include <fmt/format.h>

#include "engine/base/translate.h"

namespace qn::client_topmenu {

Lag lagOf(int ping) {
  constexpr int kMedium = 250, kHigh = 500;
  if (ping < 0) return {"unknown", "Ping: ??", tr("High lag (%s)", "\?\?")};
  const std::string time = std::to_string(ping) + " ms";
  if (ping >= kHigh) return {"high", "Ping: " + time, tr("High lag (%s)", time)};
  if (ping >= kMedium) return {"medium", "Ping: " + time, tr("Medium lag (%s)", time)};
  return {"low", "Ping: " + time, tr("Low lag (%s)", time)};
}

std::string FrameRates::text() const {
  // The middle lies halfway between the extremes and is no average.
  return fmt::format("Min: {}\nMid: {}\nMax: {}", lowest_, (lowest_ + highest_) / 2, highest_);
}

}  // namespace qn::client_topmenu
