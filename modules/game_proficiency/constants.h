#pragma once

#include "engine/base/value.h"

namespace qn::game_proficiency {

/// One of the module's numbers or fixed tables, by the name that scripts know; none for another name.
Value constantNamed(std::string_view name);

}  // namespace qn::game_proficiency
