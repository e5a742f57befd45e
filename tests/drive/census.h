#pragma once

#include <map>
#include <string>

namespace qn {

/// How many there are of each, by "widgets", "handlers", "timers", "pictures" and "largePictures", then by a name that
/// says where to look. The practice world's are left out. See drive.census.
std::map<std::string, std::map<std::string, int>> takeCensus();

}  // namespace qn
