#pragma once

#include "engine/game/local_player.h"
#include "modules/gamelib/skill_remarks.h"

// How the character's values are put into words and colours.

namespace qn::game_skills {

inline constexpr Color kPlain{0xC0, 0xC0, 0xC0}, kNeutral{0xbb, 0xbb, 0xbb},
    kAlert = text_colors::kRed, kRaised = text_colors::kGreen, kGood{0x44, 0xad, 0x25}, kNegative{0xFF, 0x98, 0x54};

Color capacityColor(const LocalPlayer::Values& values);
Color rateColor(double percent);
/// Whether less than so many percent are left.
bool isBelow(double value, double maximum, double percent);

}  // namespace qn::game_skills
