#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "engine/toolkit/widget.h"

namespace qn::game_cyclopedia {

/// Fills the layout's "CreatureInfo", but for its track box.
void showCreatureDetail(Widget& info, const event::BestiaryCreature& creature);
/// The bonus is in percent.
void showAnimusMastery(Widget& mark, bool isUnlocked, double bonus, int masteries);
/// For showImage: the category's own, or a general one.
std::string categoryPicture(std::string_view category);

/// How a bar shows the percent of the usual damage that a creature takes from an element.
struct CombatValues {
  std::string color, tooltip;
  double margin = 0;  // at the right of the bar's fill, from 0 to 65
};
DESCRIBE(CombatValues, color, tooltip, margin)
CombatValues calculateCombatValues(double percent);

}  // namespace qn::game_cyclopedia
