#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_prey/prey_slot.h"

namespace qn::game_prey {

// For a bonus type that is none of the four, texts and paths are empty.

std::string getBonusDescription(int type);
std::string getTooltipBonusDescription(int type, int value);
/// "XP bonus (7/10)"; "Unknown bonus" for another type.
std::string bonusDescription(int type, int value, int grade);
std::string getBigIconPath(int type);
std::string getSmallIconPath(int type);

std::string timeleftTranslation(std::int64_t seconds, bool forPreyTimeLeft);
/// Of the two hours that a prey lasts.
double percentLeft(int seconds);

/// Creature, time left and bonus.
std::string preyDescription(const event::PreyActive& prey);
inline constexpr const char* kTrackerHint = N_("Click in this window to open the prey dialog.");
std::string pickSpecificDescription(const PreySlot& slot);
/// For the widget of this id; none for most.
const char* hoverDescription(std::string_view id);

}  // namespace qn::game_prey
