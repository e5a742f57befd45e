#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_prey/prey_slot.h"

namespace qn::game_prey {

/// What the paid actions cost, and what the player has for them.
struct Purse {
  std::uint32_t rerollPrice = 0;
  std::uint64_t gold = 0, wildcards = 0;
  bool isPremium = false;
};

// A slot's panel in the dialog.

/// All but the lists and the prices.
void showState(Widget& panel, const PreySlot& slot);
void showPrices(Widget& panel, const PreySlot& slot, const Purse& purse);
/// Anew, with nothing chosen or searched.
void showCandidates(Widget& panel, const PreySlot& slot);
/// Those of the full list that the search finds.
void filterCandidates(Widget& panel, const PreySlot& slot);
/// Title, preview and choose button.
void showChoice(Widget& panel, const PreySlot& slot);
/// None while nothing is chosen.
const Candidate* chosenCandidate(const Widget& panel, const PreySlot& slot);

void showTrackerRow(Widget& row, const PreySlot& slot);

}  // namespace qn::game_prey
