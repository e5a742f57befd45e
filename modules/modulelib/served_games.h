#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/protocol/dialect.h"

namespace qn {

/// The games in which a module has something to do: those for which all of this holds.
struct ServedGames {
  int minVersion = 0, maxVersion = std::numeric_limits<int>::max();
  std::vector<Feature> features = {};
  std::vector<Feature> withoutFeatures = {};

  bool contains(const Dialect& game) const;
};

namespace modulelib {
/// Unloads the module, and loads it again at the start of the next of these games.
void unloadUntil(const std::string& module, ServedGames games);
}  // namespace modulelib

}  // namespace qn
