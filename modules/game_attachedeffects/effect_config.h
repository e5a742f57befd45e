#pragma once

#include "engine/view/attached_effect.h"

namespace qn::game_attachedeffects {

/// Sets what the config names, and whether it is permanent. All else stays as it is.
void executeConfig(AttachedEffect& effect, const Value& config);

}  // namespace qn::game_attachedeffects
