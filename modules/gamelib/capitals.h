#pragma once

#include <string>

namespace qn {

/// A capital at the beginning of each word, and one blank between two: "half-orc  chief" gives "Half-orc Chief".
std::string capitalizeWords(std::string_view text);
/// A capital at the beginning of each run of letters and digits that begins with a letter: "Half-Orc Chief".
std::string capitalizeRuns(std::string text);

}  // namespace qn
