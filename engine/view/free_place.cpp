#include "engine/view/free_place.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

namespace qn {

std::optional<Rect> freePlace(const Rect& wanted, std::span<const Rect> taken, const Rect& map) {
  const auto within = [](int at, int size, int from, int to) { return std::max(std::min(at, to - size), from); };
  const Rect start{within(wanted.x, wanted.width, map.x, map.right()),
                   within(wanted.y, wanted.height, map.y, map.bottom()), wanted.width, wanted.height};
  const auto coveredBy = [&](const Rect& at) {
    return std::ranges::find_if(taken, [&](const Rect& other) { return other.intersects(at); });
  };
  if (coveredBy(start) == taken.end()) return start;

  // Straight above or below what is in the way, also after a step to the side that just passes something.
  std::vector<int> columns{start.x};
  for (const Rect& other : taken) {
    columns.push_back(other.right());
    columns.push_back(other.x - start.width);
  }
  std::optional<Rect> best;
  int bestWay = 0;
  for (int x : columns) {
    if (best && std::abs(x - start.x) >= bestWay) continue;
    for (bool isUp : {true, false}) {
      Rect at{x, start.y, start.width, start.height};
      for (auto other = coveredBy(at); other != taken.end(); other = coveredBy(at))
        at.y = isUp ? other->y - at.height : other->bottom();
      const int way = std::abs(at.x - start.x) + std::abs(at.y - start.y);
      if (at.intersection(map) == at && (!best || way < bestWay)) best = at, bestWay = way;
    }
  }
  return best;
}

}  // namespace qn
