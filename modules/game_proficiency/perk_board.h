#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_proficiency/training.h"
#include "modules/game_proficiency/weapons.h"

// The right side of the window: one weapon, with a star, a column of perks and a line of text for each level.

namespace qn::game_proficiency {

/// Makes the widgets for this weapon; its entry may be none. A click on a perk is told with the icon, whose fields say
/// which one it is: "levelIndex", "perkIndex" and "blocked".
void buildBoard(Widget& window, const MarketItem& weapon, const ProficiencyEntry* entry,
                const std::function<void(Widget& icon)>& onPerkClick);
/// How far the weapon has come, and the perks that are chosen.
void drawBoard(Widget& window, const ProficiencyEntry* entry, const ProficiencyLadder& ladder,
               const TrainingProgress& shown);

}  // namespace qn::game_proficiency
