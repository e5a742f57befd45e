/*
 * Searches breadth first from the pursuer over open squares until one is in reach of the goal, and
 * gives back only the first step of that way.
 */
#include "practice/pursuit.h"

#include <unordered_set>

namespace qn::practice {

bool isInReach(const Game& game, const Position& from, const Position& to, int reach) {
  return isWithin(from, to, reach) && game.land().isSightClear(from, to);
}

std::optional<Direction> stepTowards(const Game& game, const Creature& pursuer, const Position& goal, int reach) {
  const Position& start = pursuer.position();
  if (start.z != goal.z || isInReach(game, start, goal, reach)) return std::nullopt;
  const auto isOpen = [&](const Position& at) {
    return sees(start, at) && game.isFree(at) && !game.land().passage(at, false) &&
           !(pursuer.monster && game.land().isProtected(at));
  };
  // Diagonal steps are slow: they are taken only where straight ones lead nowhere.
  for (int directions : {4, 8}) {
    std::deque<std::pair<Position, std::optional<Direction>>> reached{{start, std::nullopt}};  // with the first step
    std::unordered_set<Position> tried{start};
    for (; !reached.empty(); reached.pop_front()) {
      const auto [from, first] = reached.front();
      if (isInReach(game, from, goal, reach)) return first;
      // Relies on the straight directions being the first four values of Direction.
      for (int i = 0; i < directions; ++i) {
        const auto direction = static_cast<Direction>(i);
        const Position to = stepped(from, direction);
        // A square is tried once, open or not, so the first way to it is one with the fewest
        // steps. `first` is empty only at the start, whose neighbours begin with their own
        // direction.
        if (tried.insert(to).second && isOpen(to)) reached.emplace_back(to, first.value_or(direction));
      }
    }
  }
  return std::nullopt;
}

}  // namespace qn::practice
