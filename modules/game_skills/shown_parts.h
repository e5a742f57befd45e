#pragma once

#include "modules/game_skills/combat_rows.h"

// What the present character has chosen to see. All is shown until he says otherwise.

namespace qn::game_skills {

bool isBarWanted(std::string_view rowId);
void setBarWanted(std::string_view rowId, bool on);
bool isGroupWanted(StatGroup group);
void setGroupWanted(StatGroup group, bool on);

}  // namespace qn::game_skills
