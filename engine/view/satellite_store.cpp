/*
 * Keeps an index of map pictures by floor, built from file names alone. Loading a folder only
 * parses its names into sheets; a file is opened when the size of its sheet is first asked for.
 */
#include "engine/view/satellite_store.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/graphics/png.h"
#include "engine/system/files.h"
#include "engine/view/visible_floors.h"

namespace qn {

SatelliteStore& SatelliteStore::the() {
  static auto* store = new SatelliteStore;
  return *store;
}

Size SatelliteStore::Sheet::size() {
  // A failure is kept as an empty size too, so an unreadable file is not tried again.
  if (!pixels) pixels = pngSize(Files::the().read(path).value_or("")).value_or(Size());
  return *pixels;
}

void SatelliteStore::loadFloors(const std::string& folder, int lowest, int highest) {
  if (lowest > highest) std::swap(lowest, highest);
  std::map<int, std::vector<Sheet>> found;
  for (const std::string& name : Files::the().list(folder).value_or(std::vector<std::string>())) {
    if (!name.starts_with("satellite-") || !name.ends_with(".png")) continue;
    // Takes off the 10 characters in front and the 4 of the ending:
    // "satellite-7-32000-31744-4.png" leaves four parts.
    const auto parts = split(std::string_view(name).substr(10, name.size() - 14), '-');
    if (parts.size() != 4) continue;
    const auto number = [&](std::size_t i) { return static_cast<int>(toNumber(parts[i]).value_or(-1)); };
    const int floor = number(0);
    // A part that is no number becomes -1, which drops the file.
    if (floor < lowest || floor > highest || number(1) < 0 || number(2) < 0 || number(3) < 1) continue;
    found[floor].push_back({folder + "/" + name, number(1), number(2), number(3)});
  }
  // Whole floors are added at once, so the first folder that has a floor wins.
  for (auto& [floor, sheets] : found) floors_.try_emplace(floor, std::move(sheets));
}

bool SatelliteStore::hasView(int floor) const {
  return floor >= 0 && floor <= kGroundFloor &&
         std::ranges::any_of(floors_, [&](const auto& entry) { return entry.first >= floor && !entry.second.empty(); });
}

// The span points into the store and must not be used after clear().
std::span<SatelliteStore::Sheet> SatelliteStore::sheets(int floor) {
  const auto found = floors_.find(floor);
  return found == floors_.end() ? std::span<Sheet>() : found->second;
}

}  // namespace qn
