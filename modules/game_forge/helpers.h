#pragma once

#include "engine/base/value.h"

namespace qn::game_forge {

/// The forge's colours, arrows and plain functions, as scripts find them in `Helpers`.
Value helpers();

}  // namespace qn::game_forge
