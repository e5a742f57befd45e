#pragma once

#include "engine/base/text.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_analyser {

/// However the server spells it: "cave  RAT" gives "Cave Rat".
inline std::string shownName(std::string_view name) { return capitalizeWords(toLower(name)); }

}  // namespace qn::game_analyser
