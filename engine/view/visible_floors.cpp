/*
 * Decides which floors are drawn for a viewer, from the tiles around and above him. Smaller floor
 * numbers lie higher.
 */
#include "engine/view/visible_floors.h"

namespace qn {
namespace {

using enum ThingAttribute;

bool isCovering(const Tile* tile) {
  if (!tile) return false;
  return std::ranges::any_of(tile->things(), [](const Ref<Thing>& thing) {
    return !thing->isCreature() && (thing->has(Ground) || thing->has(OnBottom)) && !thing->has(DontHide);
  });
}

}  // namespace

// Below ground at most two more floors show.
int lowestVisibleFloor(int z) { return z <= kGroundFloor ? kGroundFloor : std::min(z + 2, kLowestFloor); }

int highestVisibleFloor(const World& world, const Position& from) {
  if (from.z > kGroundFloor) return from.z;
  const auto at = [&](int dx, int dy, int up) {
    return world.tile({static_cast<std::uint16_t>(from.x + dx), static_cast<std::uint16_t>(from.y + dy),
                       static_cast<std::uint8_t>(from.z - up)});
  };
  // Goes upwards, so the nearest cover decides: from floor 7, a roof on floor 5 gives 6.
  for (int up = 1; up <= from.z; ++up)
    for (int dy = -1; dy <= 1; ++dy)
      for (int dx = -1; dx <= 1; ++dx) {
        if (dx != 0 && dy != 0) continue;
        const Tile* here = at(dx, dy, 0);
        const bool isSelf = dx == 0 && dy == 0;
        if (!isSelf && (!here || here->blocksProjectile())) continue;
        // A higher floor is drawn shifted by one square for each step up, so the tile at up, up
        // hides the viewer on the screen.
        if (isCovering(at(dx, dy, up)) || (isSelf && isCovering(at(up, up, up)))) return from.z - up + 1;
      }
  return kHighestFloor;
}

bool isUnderRoof(const World& world, Position at, int highest) {
  // Compares before it counts down, so the first tile looked at is one floor up and one square
  // along both axes.
  for (++at.x, ++at.y; at.z-- > highest; ++at.x, ++at.y)
    if (const Tile* roof = world.tile(at); roof && roof->isFullGround()) return true;
  return false;
}

}  // namespace qn
