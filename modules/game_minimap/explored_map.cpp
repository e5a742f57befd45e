#include "modules/game_minimap/explored_map.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/game/world.h"
#include "engine/system/files.h"
#include "engine/view/minimap_store.h"

namespace qn::game_minimap {

namespace {

constexpr const char* kFile = "/minimap.qnmm";
bool mayWrite = false;
bool isUnsaved = false;  // what is in memory is newer than the file

/// Whether nothing is left that could be written over.
bool setAside() {
  const std::string aside = std::string(kFile) + "." + std::to_string(unixTime()) + ".broken";
  const bool isMoved = Files::the().written().move(kFile, aside);
  if (isMoved)
    error("The explored map cannot be read; it is kept as {}", aside);
  else
    error("The explored map cannot be read, nor be kept aside: what is explored in this game will be lost");
  return isMoved;
}

}  // namespace

void loadExploredMap() {
  MinimapStore& explored = MinimapStore::explored();
  if (!isUnsaved) {
    if (Files::the().exists(kFile))
      mayWrite = explored.load(kFile) || setAside();
    else
      explored.clear(), mayWrite = true;
  }
  for (int floor = kHighestFloor; floor <= kLowestFloor; ++floor)
    for (const Tile* tile : world().tilesOfFloor(floor)) explored.learn(*tile);
}

void saveExploredMap() {
  if (!mayWrite) return;
  MinimapStore& explored = MinimapStore::explored();
  // Another client of the same player may have kept what he explored there.
  if (Files::the().exists(kFile)) {
    const Ref<MinimapStore> kept = make<MinimapStore>();
    if (kept->load(kFile))
      explored.learnFrom(*kept);
    else if (!setAside())
      return;
  }
  isUnsaved = !explored.save(kFile);
}

}  // namespace qn::game_minimap
