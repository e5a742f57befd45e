/*
 * Decides in order of claim which windows get a place, each at its lowest height, and then deals
 * out the rest of the room in a second order. The window opened last counts as essential in the
 * first step only.
 */
#include "engine/toolkit/library/column_room.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace qn {

std::vector<int> heightsInColumn(int room, const std::vector<ColumnWindow>& windows) {
  using enum ColumnWindow::Claim;
  std::size_t latest = windows.size();
  // Among equal ranks the comparison below lets the lower window win, and a guest loses to a
  // window of its own column opened at the same time.
  const auto rank = [&](std::size_t i) { return std::pair(windows[i].opened, !windows[i].isGuest); };
  for (std::size_t i = 0; i < windows.size(); ++i)
    if (windows[i].claim != Unasked && (latest == windows.size() || rank(i) >= rank(latest))) latest = i;

  std::vector<std::size_t> order(windows.size());
  std::iota(order.begin(), order.end(), 0);
  const auto claim = [&](std::size_t i) { return i == latest ? Essential : windows[i].claim; };
  std::ranges::stable_sort(order, std::greater(), claim);

  std::vector<int> heights(windows.size());
  int needed = 0, wanted = 0;
  for (std::size_t i : order) {
    const int taken = claim(i) == Unasked ? wanted : needed;  // for what is unasked, nobody is made lower
    if (claim(i) != Essential && taken + windows[i].lowest > room) continue;
    // The first one placed may be cut to the room: lowest 140 in a room of 139 gives 139.
    heights[i] = needed == 0 ? std::clamp(room, 1, windows[i].lowest) : windows[i].lowest;
    needed += windows[i].lowest;
    wanted += windows[i].wanted;
  }

  // What is left of the room goes first to what the player has sized himself, then to his bags.
  std::ranges::sort(order);
  std::ranges::stable_sort(order, {}, [&](std::size_t i) {
    const ColumnWindow& each = windows[i];
    const int turn = each.claim == Essential  ? 0
                     : each.claim == Unasked  ? 4
                     : each.resized > 0       ? 1
                     : each.claim == NotSaved ? 2
                                              : 3;
    // The height changed last comes first; otherwise the window opened last comes last.
    return std::pair(turn, each.resized > 0 ? -each.resized : each.opened);
  });
  int left = std::max(room - needed, 0);
  for (std::size_t i : order) {
    if (heights[i] == 0) continue;
    const int more = std::clamp(windows[i].wanted - windows[i].lowest, 0, left);
    heights[i] += more;
    left -= more;
  }
  return heights;
}

}  // namespace qn
