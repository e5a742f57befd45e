#pragma once

#include <string>
#include <string_view>

namespace qn {

/// Where a file or folder that the client has written is on the player's disk, for messages: as his system writes
/// paths.
std::string shownPlace(std::string_view path);

}  // namespace qn
