#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/protocol/records.h"

namespace qn::game_walk {

/// The walk keys that are held down, and where they lead together.
class HeldDirections {
 public:
  void press(Direction direction);
  void release(Direction direction) { std::erase(held_, direction); }
  void releaseAll() { held_.clear(); }
  bool isEmpty() const { return held_.empty(); }
  bool has(Direction direction) const { return std::ranges::find(held_, direction) != held_.end(); }

  /// The one that was pressed last; with two at a right angle, diagonally between them if that is wanted. None when
  /// nothing is held.
  std::optional<Direction> direction(bool diagonally) const;
  const std::vector<Direction>& all() const { return held_; }

 private:
  std::vector<Direction> held_;  // the last one first
};

}  // namespace qn::game_walk
