/*
 * Draws a percentage as a shape that grows clockwise from the top, either a filled rectangle or a
 * ring. A setter cleans the value, stores it and asks for a repaint; painting then turns it into a
 * share of 0 to 1. The overlay covers that share with triangles from the middle, the ring with
 * short lines along a circle. Both use the widget's background colour and put the text on top.
 */
#include "engine/view/progress_overlay.h"

#include "engine/graphics/painter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace qn {

Class& ProgressOverlay::type() {
  static Class c = Class::of<ProgressOverlay>("UIProgressOverlay", Widget::type())
                       .property("percent", &ProgressOverlay::percent, &ProgressOverlay::setPercent);
  return c;
}

Class& ProgressRing::type() {
  static Class c = Class::of<ProgressRing>("UIProgressRing", ProgressOverlay::type())
                       .property("thickness", &ProgressRing::thickness, &ProgressRing::setThickness);
  return c;
}

ProgressOverlay::ProgressOverlay() {
  setPhantom(true);
  setFocusable(false);
  change(&ComputedStyle::background, Color{0, 0, 0, 160});
}

void ProgressOverlay::setPercent(double percent) {
  // NaN and infinity count as 0. A NaN that got through would never equal itself, so each call
  // would repaint.
  percent = std::isfinite(percent) ? std::clamp(percent, 0.0, 100.0) : 0;
  if (percent == percent_) return;
  percent_ = percent;
  repaint();
}

void ProgressOverlay::paintShare(Painter& painter, double from, double to, Color color) const {
  const Rect room = paddingRect();
  const double middleX = room.x + room.width / 2.0, middleY = room.y + room.height / 2.0;
  // Where the hand of a clock meets the rectangle's edge.
  const auto edge = [&](double share) {
    const double angle = share * 2 * std::numbers::pi, x = std::sin(angle), y = -std::cos(angle);
    // The larger ratio tells which side is met first. In a room of 40 by 40, share 0.125 gives x
    // 0.707 and y -0.707, so reach is 0.035 and the point lies 20 right and 20 up: the corner. An
    // empty room would divide by 0, so paint checks for it.
    const double reach = std::max(std::abs(x) * 2 / room.width, std::abs(y) * 2 / room.height);
    return Painter::Corner{middleX + x / reach, middleY + y / reach};
  };
  // Eighths begin where the edge turns, or in the middle between.
  const double turn = std::atan2(room.width, room.height) / (2 * std::numbers::pi);
  // Between two cuts the edge is straight, so one triangle fills the piece exactly. A square has
  // turn 0.125 and cuts at 0, 0.125, 0.375, 0.5, 0.625, 0.875 and 1.
  const double cuts[] = {0, turn, 0.5 - turn, 0.5, 0.5 + turn, 1 - turn, 1};
  for (std::size_t i = 0; i + 1 < std::size(cuts); ++i) {
    // A share of 0 to 0.3 in a square gives pieces 0 to 0.125 and 0.125 to 0.3; the others come
    // out empty.
    const double start = std::max(from, cuts[i]), end = std::min(to, cuts[i + 1]);
    if (start < end) painter.shape(std::array{Painter::Corner{middleX, middleY}, edge(start), edge(end)}, color);
  }
}

void ProgressOverlay::paint(Painter& painter) {
  if (!paddingRect().isEmpty()) paintShare(painter, 0, percent_ / 100, looks().background);
  if (!text().empty()) paintText(painter);
}

void ProgressRing::setThickness(int pixels) {
  if (pixels == thickness_) return;
  thickness_ = std::max(pixels, 1);
  repaint();
}

void ProgressRing::paint(Painter& painter) {
  constexpr int kPieces = 48;
  const Rect room = paddingRect();
  // Half the thickness stays inside the room: 40 by 40 with thickness 3 gives radius 18.5.
  const double radius = (std::min(room.width, room.height) - thickness_) / 2.0;
  if (radius <= 0) return;
  const auto at = [&](double share) {
    const double angle = share * 2 * std::numbers::pi;
    return Painter::Corner{room.x + room.width / 2.0 + std::sin(angle) * radius,
                           room.y + room.height / 2.0 - std::cos(angle) * radius};
  };
  const double end = percent() / 100;
  // At 50 percent 24 pieces are drawn. Each runs a tenth into the next to hide the seams, but the
  // last stops at the exact end.
  for (int i = 0; i < kPieces && i < end * kPieces; ++i)
    painter.line(at(static_cast<double>(i) / kPieces), at(std::min((i + 1.1) / kPieces, end)), thickness_,
                 looks().background);
  if (!text().empty()) paintText(painter);
}

}  // namespace qn
