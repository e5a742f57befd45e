#pragma once

#include <string>

namespace qn::art {

/// Makes everything below a folder: data/things/860, data/things/1525 and practice/town.map. Does nothing when it has
/// been made before from the same texts. Throws std::runtime_error.
void makeWorld(const std::string& sourceFolder, const std::string& outFolder);

}  // namespace qn::art
