/*
 * Turns an amount of ounces into a short text, in coarser steps the larger it is.
 */
#include "modules/game_inventory/capacity_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "modules/gamelib/amounts.h"

namespace qn::game_inventory {

std::string capacityText(double ounces) {
  // Capped at 9999 thousands: 12,000,000 ounces become 9999k before the grouping.
  if (ounces >= 100'000) return groupThousands(fmt::format("{:.0f}k", std::min(std::floor(ounces / 1000), 9999.0)));
  if (ounces > 999) return groupThousands(fmt::format("{:.0f}", std::floor(ounces)));
  return groupThousands(fmt::format("{:g}", ounces > 99 ? std::floor(ounces * 10) / 10 : ounces));
}

}  // namespace qn::game_inventory
