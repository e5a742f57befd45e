#pragma once

#include "engine/game/paths.h"

// Paths that may end near their destination, as scripts and the bot walk them.

namespace qn {

struct Approach {
  PathOptions options = {};
  /// When the destination cannot be reached, the way ends as near to it as it can, and at most so far away.
  int precision = 0;
  /// The least and the greatest distance from the destination at which the way ends, whether that is free or not.
  std::optional<std::pair<int, int>> margins = {};

  /// From a script's parameters: flags are true or 1, places are texts.
  static Approach fromScript(const Record& parameters);
};

/// The cheapest such way on one floor, or none. Of equally cheap ends the western one is taken, then the northern.
std::optional<std::vector<Direction>> findApproach(const Position& from, const Position& to, int maxSteps,
                                                   const Approach& approach);

}  // namespace qn
