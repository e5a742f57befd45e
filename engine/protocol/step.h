#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "engine/protocol/records.h"

// Steps and sight from square to square, for the client and the practice world alike.

namespace qn {

struct StepOffset {
  int x, y;
};

constexpr StepOffset offsetOf(Direction direction) {
  constexpr StepOffset kOffsets[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}, {0, 0}};
  return kOffsets[std::min<std::size_t>(static_cast<std::size_t>(direction), 8)];
}

constexpr bool isDiagonal(Direction direction) {
  return direction >= Direction::NorthEast && direction <= Direction::NorthWest;
}

constexpr Direction directionOf(int dx, int dy) {
  constexpr Direction kDirections[3][3] = {{Direction::NorthWest, Direction::North, Direction::NorthEast},
                                           {Direction::West, Direction::Invalid, Direction::East},
                                           {Direction::SouthWest, Direction::South, Direction::SouthEast}};
  return std::abs(dx) > 1 || std::abs(dy) > 1 ? Direction::Invalid : kDirections[dy + 1][dx + 1];
}

/// The next square in a direction; at the edge of the world, the same one.
inline Position stepped(const Position& from, Direction direction) {
  const auto [dx, dy] = offsetOf(direction);
  const int x = from.x + dx, y = from.y + dy;
  if (x < 0 || y < 0 || x >= 0xFFFF || y > 0xFFFF) return from;
  return {static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), from.z};
}

/// The direction of a single step between two squares, or none.
inline std::optional<Direction> stepBetween(const Position& from, const Position& to) {
  const Direction direction = directionOf(to.x - from.x, to.y - from.y);
  return from.z == to.z && direction != Direction::Invalid ? std::optional(direction) : std::nullopt;
}

/// The larger of the distances in x and y: how many steps lie between two squares of one floor.
inline int stepsBetween(const Position& a, const Position& b) {
  return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
}

/// Whether no square between two of one floor `blocks(square)`; those at both ends are in nobody's way.
template <class Blocks>
bool isSightClear(const Position& from, const Position& to, Blocks blocks) {
  if (from.z != to.z) return false;
  // Along the longer axis, one square for each step.
  const int steps = stepsBetween(from, to);
  for (int i = 1; i < steps; ++i) {
    const auto between = [&](int a, int b) {
      return static_cast<std::uint16_t>(a + roundToWhole(static_cast<double>(b - a) * i / steps));
    };
    if (blocks(Position{between(from.x, to.x), between(from.y, to.y), from.z})) return false;
  }
  return true;
}

inline constexpr int kDefaultGroundSpeed = 150;

/// Milliseconds for one step. A diagonal one is longer, so that whoever walks is equally fast in every direction.
constexpr int stepDuration(int speed, int groundSpeed, Direction direction) {
  const int straight = 1000 * (groundSpeed > 0 ? groundSpeed : kDefaultGroundSpeed) / std::max(speed, 1);
  return std::clamp(isDiagonal(direction) ? straight * 141 / 100 : straight, 20, 10'000);
}

}  // namespace qn
