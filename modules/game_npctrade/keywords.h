#pragma once

#include <string>

namespace qn::game_npctrade {

/// Where a keyword button's icon lies in the strip: "224 0 32 32".
std::string getIconClip(int id);

}  // namespace qn::game_npctrade
