#pragma once

#include <algorithm>

#include "engine/toolkit/widget.h"

namespace qn::game_mainpanel {

/// By their field "index", where none counts as 1000; equals by their ids, since some are made anew for each game.
inline std::vector<Widget*> sortedByIndex(std::vector<Widget*> buttons) {
  std::ranges::sort(buttons, {}, [](const Widget* button) {
    const Value& index = button->field("index");
    return std::pair(index.isNumber() ? index.number() : 1000, button->id());
  });
  return buttons;
}

}  // namespace qn::game_mainpanel
