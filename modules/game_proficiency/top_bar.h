#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_proficiency/training.h"
#include "rules/proficiency_data.h"

// The proficiency's corner of the stats bar.

namespace qn::game_proficiency {

/// In the layout that is on show; none while there is none.
Widget* topBarWidget();
/// Shows how far the weapon in the left hand is from its next level, or asks the server about it.
void updateTopBar(const ProficiencyData& data, Training& training);

}  // namespace qn::game_proficiency
