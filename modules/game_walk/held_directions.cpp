/*
 * Turns the walk keys that are held into one direction, the newest first.
 */
#include "modules/game_walk/held_directions.h"

#include "engine/protocol/step.h"

namespace qn::game_walk {

void HeldDirections::press(Direction direction) {
  // Each direction stands here once, so one release is enough to clear it.
  release(direction);
  held_.insert(held_.begin(), direction);
}

std::optional<Direction> HeldDirections::direction(bool diagonally) const {
  if (held_.empty()) return std::nullopt;
  const Direction first = held_.front();
  if (!diagonally || isDiagonal(first)) return first;
  const auto [x, y] = offsetOf(first);
  for (Direction other : held_) {
    const auto [otherX, otherY] = offsetOf(other);
    // A sum of zero is a right angle: North (0, -1) and East (1, 0) give 0 and lead to (1, -1),
    // while North and South give -1 and the search goes on.
    if (!isDiagonal(other) && x * otherX + y * otherY == 0) return directionOf(x + otherX, y + otherY);
  }
  return first;
}

}  // namespace qn::game_walk
