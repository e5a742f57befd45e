#pragma once

#include "engine/base/geometry.h"

/// The colours of what the game says: in the chat, over the map, and in the names of loot.
namespace qn::text_colors {

inline constexpr Color kWhite{255, 255, 255}, kYellow{242, 224, 100}, kOrange{255, 171, 82}, kRed{255, 112, 96},
    kGreen{116, 230, 128}, kBlue{159, 180, 255}, kLightBlue{127, 208, 255}, kPurple{200, 140, 255},
    kGrey{170, 170, 170};

}  // namespace qn::text_colors
