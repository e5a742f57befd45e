/*
 * Keeps the explored map on disk in step with the one in memory. A save takes the changes, and a
 * background task merges them into the file under a folder lock. The outcome comes back through
 * the future; finishWriting collects it before each load or save, so two writes of this program do
 * not overlap and the task itself never touches isUnsaved.
 */
#include "modules/game_minimap/explored_map.h"

#include <filesystem>

#include "engine/game/world.h"
#include "engine/protocol/wire.h"
#include "engine/system/background.h"
#include "engine/system/files.h"
#include "engine/system/folder_lock.h"
#include "engine/system/write_failure.h"
#include "engine/view/minimap_store.h"

namespace qn::game_minimap {

namespace {

constexpr const char* kFile = "/minimap.qnmm";

enum class Outcome { Written, Failed, Damaged };

std::future<Outcome> writing;
bool isUnsaved = false;  // after a failed write, any block may be newer than the file

bool setAside() { return Files::the().written().setAside(kFile, "it is no whole map"); }

/// Merges with the file, to which another client of the same player may have saved.
Outcome addToFile(const std::string& place, std::string bytes) {
  const FolderLock lock(std::filesystem::path(place).parent_path());
  if (std::error_code ignored; std::filesystem::exists(place, ignored)) try {
      bytes = MinimapStore::merged(readWhole(place).value_or(""), bytes);
    } catch (const BrokenMessage&) {
      return Outcome::Damaged;
    }
  return writeInBackground(place, bytes) ? Outcome::Written : Outcome::Failed;
}

/// False when the file was damaged, and another try may go better.
bool finishWriting() {
  if (!writing.valid()) return true;
  // This empties the future, so a second call finds nothing to wait for.
  const Outcome outcome = writing.get();
  isUnsaved = outcome != Outcome::Written;
  return outcome != Outcome::Damaged || !setAside();
}

}  // namespace

void loadExploredMap() {
  finishWriting();
  MinimapStore& explored = MinimapStore::explored();
  // After a failed write, memory may hold the only copy of some blocks, so the file does not
  // replace it.
  if (!isUnsaved) {
    if (!Files::the().exists(kFile))
      explored.clear();
    else if (!explored.load(kFile))
      isUnsaved = true, setAside();
  }
  for (int floor = kHighestFloor; floor <= kLowestFloor; ++floor)
    for (const Tile* tile : world().tilesOfFloor(floor)) explored.learn(*tile);
}

void saveExploredMapInBackground() {
  finishWriting();
  const DiskFolder& folder = Files::the().written();
  // Without a file, or after a failure, the latest changes alone would leave gaps, so the whole
  // map is asked for.
  std::string changes = MinimapStore::explored().takeChanges(isUnsaved || !folder.exists(kFile));
  if (changes.empty()) return;
  writing = runInBackground(
      [place = folder.placeOf(kFile), changes = std::move(changes)] { return addToFile(place, changes); }, [] {});
}

void saveExploredMap() {
  saveExploredMapInBackground();
  if (finishWriting()) return;
  // The damaged file is out of the way now, so a second try can succeed.
  saveExploredMapInBackground();
  finishWriting();
}

}  // namespace qn::game_minimap
