/*
 * Finds the nearest free spot for a rectangle by trying columns at its sides and, in each, pushing
 * it up and then down past whatever it meets. Distance is the step aside plus the step up or down.
 * Each place found lowers the limit `farthest`, so the search narrows as it goes.
 */
#include "engine/view/free_place.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <vector>

#include "engine/toolkit/library/floating_place.h"

namespace qn {

std::optional<Rect> freePlace(const Rect& wanted, std::span<const Rect> taken, const Rect& map, int farthest) {
  const Rect start = movedInto(map, wanted);
  const auto covers = [](const Rect& at) { return [at](const Rect& other) { return other.intersects(at); }; };
  if (std::ranges::none_of(taken, covers(start))) return start;

  // Capped before it is doubled below, where the default, the greatest int, would overflow.
  farthest = std::min(farthest, map.width + map.height);
  const Rect reach{start.x - farthest, start.y - farthest, start.width + 2 * farthest, start.height + 2 * farthest};
  std::vector<Rect> near;
  std::ranges::copy_if(taken, std::back_inserter(near), covers(reach.intersection(map)));

  // Straight above or below what is in the way, also after a step to the side that just passes something.
  const auto aside = [&](int x) { return std::abs(x - start.x); };
  std::vector<int> columns{start.x};
  for (const Rect& other : near)
    for (int x : {other.right(), other.x - start.width})
      if (x >= map.x && x + start.width <= map.right()) columns.push_back(x);
  // Nearest columns first, so that the loop may break at the first one beyond the limit.
  std::ranges::stable_sort(columns, {}, aside);
  std::optional<Rect> best;
  std::vector<Rect> inColumn;
  for (int x : columns) {
    if (aside(x) > farthest) break;
    inColumn.clear();
    std::ranges::copy_if(near, std::back_inserter(inColumn),
                         [&](const Rect& other) { return other.x < x + start.width && x < other.right(); });
    for (bool isUp : {true, false}) {
      Rect at{x, start.y, start.width, start.height};
      const auto way = [&] { return aside(x) + std::abs(at.y - start.y); };
      const auto isInTheWay = [&](const Rect& other) { return other.y < at.bottom() && at.y < other.bottom(); };
      auto other = inColumn.end();
      // Each push goes strictly one way, so this ends. Wanted at y 200, 40 high, with a bar from
      // 230 to 330: up gives 230 - 40 = 190, a way of 10; down gives 330, past the limit of 9 that
      // is left.
      while (way() <= farthest && (other = std::ranges::find_if(inColumn, isInTheWay)) != inColumn.end())
        at.y = isUp ? other->y - at.height : other->bottom();
      // A later place must be strictly nearer, so on a tie the earlier one stays, up before down.
      if (way() <= farthest && at.intersection(map) == at) best = at, farthest = way() - 1;
    }
  }
  return best;
}

}  // namespace qn
