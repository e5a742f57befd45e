#pragma once

#include "practice/map_file.h"
#include "tools/practice/catalogue.h"

// The town from above, drawn small with its own sprites. All pictures are the bytes of PNG files.

namespace qn::art {

/// The surface floors in pieces, by the file names that SatelliteStore looks for.
std::map<std::string, std::string> satelliteSheets(const TownMap& town, const Catalogue& things);

/// One floor of a building, with a little of what is around it.
std::string planOf(const MapPlace& place, const TownMap& town, const Catalogue& things);

}  // namespace qn::art
