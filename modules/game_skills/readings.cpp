/*
 * Picks the colours for capacity and experience rate, and tells when a gauge is low.
 */
#include "modules/game_skills/readings.h"

#include <cmath>

namespace qn::game_skills {

Color capacityColor(const LocalPlayer::Values& values) {
  const std::uint32_t total = values.totalCapacity, base = values.baseCapacity.value_or(0);
  if (values.freeCapacity == 0) return kAlert;
  if (total == 0) return kPlain;
  // A base of 0 or UINT32_MAX counts as unknown. A total that differs from a known base wins over
  // the low-capacity alert below.
  if (base > 0 && base != UINT32_MAX && base != total) return kGood;
  return values.freeCapacity * 100 / total <= 20 ? kAlert : kPlain;
}

Color rateColor(double percent) {
  return Color::parse(percent == 0 ? "#ff4a4a" : percent > 100 ? "#00cc00" : percent < 100 ? "#ff9429" : "#ffffff");
}

bool isBelow(double value, double maximum, double percent) {
  return maximum > 0 && std::floor(value * 100 / maximum) < percent;
}

}  // namespace qn::game_skills
