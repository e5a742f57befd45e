#pragma once

#include <algorithm>

namespace qn::game_mainpanel {

constexpr int storeHeight(int storeButtons) { return storeButtons ? storeButtons * 22 - 2 : 0; }

/// What the shown buttons add to the height of the bare toolbar.
constexpr int buttonsHeight(int windowButtons, int specialButtons, int storeButtons) {
  const int rows = std::max((windowButtons + 4) / 5, (specialButtons + 1) / 2);
  return storeHeight(storeButtons) + rows * 21 - 5 * std::max(storeButtons, 1);
}

}  // namespace qn::game_mainpanel
