#pragma once

#include <algorithm>

#include "engine/toolkit/widget.h"

namespace qn::game_mainpanel {

/// By their field "index", where none counts as 1000. Equals keep their order.
inline std::vector<Widget*> sortedByIndex(std::vector<Widget*> buttons) {
  std::ranges::stable_sort(buttons, {}, [](const Widget* button) {
    const Value& index = button->field("index");
    return index.isNumber() ? index.number() : 1000;
  });
  return buttons;
}

}  // namespace qn::game_mainpanel
