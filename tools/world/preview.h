#pragma once

#include "engine/things/thing_types.h"
#include "tools/world/picture.h"
#include "world/map_file.h"

namespace qn::art {

/// What of the town is drawn, in places of the world.
struct View {
  Rect area;
  int z = 7;
  bool isInside = false;  // without the floors above
};

/// The town as a player sees it, with those who live there, from the game's data files.
Picture drawTown(const TownMap& map, const ThingTypes& types, const View& view);

/// Every thing of a category with its id: the catalogue at a glance.
Picture drawThings(const ThingTypes& types, ThingCategory category);

}  // namespace qn::art
