/*
 * Sorts an item under the filter that fits its shortest running imbuement, and turns a duration
 * into a short coloured label.
 */
#include "modules/game_imbuementtracker/remaining_time.h"

#include <fmt/format.h>

#include <algorithm>

namespace qn::game_imbuementtracker {

const Filter* filterOf(const event::TrackedItem& item) {
  using enum InventorySlot;
  constexpr InventorySlot kTracked[] = {Head, Back, Body, Right, Left, Feet};
  if (std::ranges::find(kTracked, item.slot) == std::end(kTracked)) return nullptr;
  std::uint32_t shortest = 0;
  // Imbuements at 0 are passed over, so shortest stays 0 if none is running.
  for (const event::ActiveImbuement& imbuement : item.active)
    if (imbuement.duration > 0 && (shortest == 0 || imbuement.duration < shortest)) shortest = imbuement.duration;
  if (shortest == 0 && item.imbuementSlots == 0) return nullptr;
  // Finds the last filter that starts at or below the time: 3600 gives showBetween1hAnd3h, 3599
  // showLessThan1h. kFilters must stay sorted and begin at 0, or this could step before its start.
  return std::ranges::upper_bound(kFilters, shortest, {}, &Filter::from) - 1;
}

TimeLabel labelOf(std::uint32_t seconds) {
  constexpr Color kRed{255, 0, 0}, kYellow{255, 255, 0}, kWhite{255, 255, 255};
  // 3900 seconds give 1 hour and 65 % 60 = 5 minutes, shown as " 1h05" in yellow.
  const std::uint32_t hours = seconds / 3600, minutes = seconds / 60 % 60;
  if (seconds == 0) return {};
  if (seconds < 60) return {fmt::format("{:2}s", seconds), kRed};
  if (hours == 0) return {fmt::format("{:2}m", minutes), kRed};
  if (hours < 3) return {fmt::format("{:2}h{:02}", hours, minutes), kYellow};
  return {fmt::format("{:02}h", hours), kWhite};
}

}  // namespace qn::game_imbuementtracker
