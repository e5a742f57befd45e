#pragma once

#include <string>

namespace qn {

/// "half-orc chief" gives "Half-orc chief".
std::string capitalizeFirst(std::string_view text);
/// A capital at the beginning of each word, and one blank between two: "half-orc  chief" gives "Half-orc Chief".
std::string capitalizeWords(std::string_view text);
/// A capital at the beginning of each run of letters and digits: "Half-Orc Chief".
std::string capitalizeRuns(std::string text);

}  // namespace qn
