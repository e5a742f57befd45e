/*
 * Shows a percentage by cutting an arc's two pictures to lengths that add up to the whole.
 */
#include "modules/game_healthcircle/arc.h"

namespace qn::game_healthcircle {

Arc::Arc(Widget& frame)
    : frame_(&frame), filled_(&frame.find("filled")), empty_(frame.childById("empty")), size_(frame.size()) {}

void Arc::fill(double percent) {
  // The rest is rounded down: an upright arc 200 long at 25 percent has rest 150 and full 50, cut
  // from 150 downwards.
  const int rest = static_cast<int>(broad() * (100 - std::clamp(percent, 0.0, 100.0)) / 100), full = broad() - rest;
  const bool isUpright = size_.height > size_.width;
  const auto cut = [&](Widget& part, int from, int length) {
    isUpright ? part.setHeight(length) : part.setWidth(length);
    part.change(&ComputedStyle::imageClip, isUpright ? Rect{0, from, thin(), length} : Rect{from, 0, length, thin()});
  };
  cut(*filled_, isUpright ? rest : 0, full);
  if (empty_) cut(*empty_, isUpright ? 0 : full, rest);
}

}  // namespace qn::game_healthcircle
