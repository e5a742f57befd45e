#pragma once

#include "engine/view/paperdoll.h"

namespace qn::game_paperdolls {

/// Forgets how it was drawn, except for its speed, and sets what the config names.
void executeConfig(Paperdoll& doll, const Value& config);

}  // namespace qn::game_paperdolls
