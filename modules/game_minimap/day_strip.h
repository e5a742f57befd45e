#pragma once

namespace qn::game_minimap {

/// The part of the day's picture that shows at a time: it begins here, and what lies beyond the picture's end is shown
/// from its beginning. Pixels.
struct DayStrip {
  int start, width, wrapped;
};
DayStrip dayStripAt(int minutes);

}  // namespace qn::game_minimap
