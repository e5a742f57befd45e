/*
 * Shares out a column's height in two passes: the first admits windows by claim, at full height,
 * and the second takes back what is too much.
 */
#include "engine/toolkit/library/column_heights.h"

#include <algorithm>

namespace qn {

std::vector<int> columnHeights(int room, const std::vector<ColumnWish>& windows) {
  using enum ColumnWish::Claim;
  std::vector<int> heights(windows.size());
  int lowest = 0, wanted = 0;
  for (const ColumnWish::Claim claim : {Stays, Latest, Window, Bag, SpareRoom})
    for (std::size_t i = 0; i < windows.size(); ++i) {
      const ColumnWish& window = windows[i];
      // Spare room is what the full heights leave; the others compete with their lowest ones.
      const int taken = claim == SpareRoom ? wanted : lowest;
      const bool mayHide = claim != Stays && (claim != Latest || taken > 0);
      if (window.claim != claim || (mayHide && taken + window.lowest > room)) continue;
      heights[i] = window.wanted;
      lowest += window.lowest;
      wanted += window.wanted;
    }

  // With room 170 and three windows of 100, at least 50, 130 are missing: the third gives 50, the
  // second 50, the first 30.
  int missing = std::max(wanted - room, 0);
  for (const bool isSpare : {true, false})
    for (std::size_t i = windows.size(); i-- > 0;) {
      if (heights[i] == 0 || (windows[i].claim == SpareRoom) != isSpare) continue;
      const int least =
          std::min(windows[i].lowest, std::max(room, 1));  // not even one window is higher than the column
      const int less = std::clamp(windows[i].wanted - least, 0, missing);
      heights[i] -= less;
      missing -= less;
    }
  return heights;
}

}  // namespace qn
