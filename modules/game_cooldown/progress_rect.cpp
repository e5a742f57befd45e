/*
 * Paints a cover over the part of the rectangle that the percent has not reached yet, and repaints
 * only when the clamped percent really changes.
 */
#include "modules/game_cooldown/progress_rect.h"

#include "engine/graphics/painter.h"

#include <cmath>
#include <numbers>

namespace qn::game_cooldown {

Class& ProgressRect::type() {
  static Class c = Class::of<ProgressRect>("UIProgressRect", Widget::type())
                       .property("percent", &ProgressRect::percent, &ProgressRect::setPercent);
  return c;
}

void ProgressRect::setPercent(double percent) {
  percent = std::clamp(percent, 0.0, 100.0);
  if (std::exchange(percent_, percent) != percent) repaint();
}

void ProgressRect::paintContent(Painter& painter) {
  const Rect area = rect();
  const auto at = [&](double x, double y) {  // from -1 to 1
    return Painter::Corner{area.x + (x + 1) * area.width / 2, area.y + (y + 1) * area.height / 2};
  };
  const auto onEdge = [&](double eighths) {  // of a turn, from the top
    const double x = std::sin(eighths * std::numbers::pi / 4), y = -std::cos(eighths * std::numbers::pi / 4);
    const double reach = std::max(std::abs(x), std::abs(y));
    return at(x / reach, y / reach);
  };
  // Each slice ends at the next eighth, which is a corner or the middle of a side, so its outer
  // edge is straight and a triangle fits. At 30 percent the first slice runs from 2.4 to 3; at 100
  // there is none.
  for (double from = percent_ * 8 / 100; from < 8; from = std::floor(from) + 1) {
    const Painter::Corner slice[] = {at(0, 0), onEdge(from), onEdge(std::floor(from) + 1)};
    painter.shape(slice, looks().color);
  }
}

}  // namespace qn::game_cooldown
