#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include "engine/toolkit/library/window_widget.h"

namespace qn::game_interface {

struct CountKey {
  const char* keys;
  int step;
};

inline constexpr CountKey kStackKeys[] = {{"Up", 1},    {"Right", 1},   {"Down", -1},
                                          {"Left", -1}, {"PageUp", 10}, {"PageDown", -10}};

/// Lets the player choose how many of `count` items he means: by typing, some keys or the bar. Untouched, it is all.
/// The window is destroyed after the answer, or without one when he cancels.
void askForCount(std::uint16_t itemId, int count, WindowWidget& window, std::function<void(int)> chosen,
                 std::span<const CountKey> keys = kStackKeys);

}  // namespace qn::game_interface
