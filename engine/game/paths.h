#pragma once

#include <optional>

#include "engine/base/object.h"
#include "engine/protocol/records.h"

// What World::findPath and World::everyPath take into account.

namespace qn {

/// What a map of explored land knows of a square that is out of sight.
struct ExploredSquare {
  bool isWalkable = false, isPathable = false;
  std::uint16_t groundSpeed = 0;  // as ThingRecord has it
  int minimapColor = 0;
  bool wasFree = false;  // once, whatever stands there since: a door may be open again, or a magic wall gone
};

class ExploredMap : public Object {
 public:
  virtual std::optional<ExploredSquare> square(const Position& position) const = 0;
};

struct PathOptions {
  bool ignoreLastCreature = false;     // one on the destination is in nobody's way
  bool ignoreCreatures = false;        // none is
  bool ignoreNonPathable = false;      // crosses what is better avoided, such as fields
  bool ignoreNonWalkable = false;      // crosses what blocks the way, such as walls
  bool ignoreStairs = false;           // crosses what leads to another floor, which else is only a destination
  bool ignoreCost = false;             // all steps cost the same
  bool allowUnseen = false;            // squares of which nothing is known count as open ground
  bool allowOnlyVisibleTiles = false;  // nothing is taken from the explored map
  std::optional<Position> destination;
  std::optional<std::pair<Position, int>> maxDistanceFrom;  // the way stays inside
};
DESCRIBE(PathOptions, ignoreLastCreature, ignoreCreatures, ignoreNonPathable, ignoreNonWalkable, ignoreStairs,
         ignoreCost, allowUnseen, allowOnlyVisibleTiles, destination, maxDistanceFrom)

}  // namespace qn
