#pragma once

#include "engine/base/geometry.h"

namespace qn {

/// The colours that an outfit can have, 7 rows of 19: each row begins with a gray and then goes once round the
/// rainbow, from pale to dark.
inline constexpr int kOutfitColors = 133;
/// Black for a number that is none.
Color outfitColor(int number);

}  // namespace qn
