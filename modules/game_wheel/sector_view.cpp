/*
 * Draws one slice of the wheel, filled from its inner edge outwards as far as its step says.
 * showSlice stores the slice and step and asks for a repaint; paint then turns the slice's sector
 * into two arcs about the widget's centre and either joins them into one closed line or fills the
 * band between them.
 */
#include "modules/game_wheel/sector_view.h"

#include <cmath>
#include <numbers>

#include "engine/graphics/painter.h"
#include "modules/game_wheel/geometry.h"

namespace qn::game_wheel {

namespace {

constexpr double kDegreesOfChord = 5;  // at the rim, a chord then strays a quarter of a pixel from its arc
constexpr double kOutlineWidth = 2.5;

using Corner = Painter::Corner;

// Includes both ends, so a sector of 90 degrees gives 18 chords and 19 corners. Two arcs of one
// sector have equally many corners whatever their radius, and paint pairs them by index. The
// sector must have some width, as the number of chords is a divisor.
std::vector<Corner> arcOf(const Sector& sector, double radius, Point centre) {
  const int chords = static_cast<int>(std::ceil((sector.to - sector.from) / kDegreesOfChord));
  std::vector<Corner> corners;
  for (int i = 0; i <= chords; ++i) {
    const double angle = (sector.from + (sector.to - sector.from) * i / chords) * std::numbers::pi / 180;
    corners.push_back({centre.x + std::cos(angle) * radius, centre.y + std::sin(angle) * radius});
  }
  return corners;
}

void stroke(Painter& painter, const std::vector<Corner>& corners, double width, Color color) {
  for (std::size_t i = 1; i < corners.size(); ++i) painter.line(corners[i - 1], corners[i], width, color);
}

}  // namespace

Class& SectorView::type() {
  static Class c = Class::of<SectorView>("UIWheelSector", Widget::type())
                       .property("slice", &SectorView::slice)
                       .property("step", &SectorView::step)
                       .property("outline", &SectorView::isOutline, &SectorView::setOutline);
  return c;
}

SectorView::SectorView() {
  setPhantom(true);
  setFocusable(false);
}

void SectorView::showSlice(int slice, std::optional<int> step) {
  // Slice 0 counts as empty even if a step is passed, so paint returns before it looks up a sector
  // for it.
  const int filled = slice == 0 ? 0 : step.value_or(fillSteps(slice));
  setVisible(filled > 0);
  if (slice == slice_ && filled == step_) return;
  slice_ = slice;
  step_ = filled;
  repaint();
}

void SectorView::paint(Painter& painter) {
  if (step_ == 0) return;
  const Sector sector = sectorOf(slice_);
  const Point centre = rect().center();
  const Color color = looks().color;
  // With radii 50 to 90 and 4 steps, step 1 fills up to 60 and step 4 up to 90.
  const double front = sector.inner + static_cast<double>(sector.outer - sector.inner) * step_ / fillSteps(slice_);
  const std::vector<Corner> inner = arcOf(sector, sector.inner, centre), outer = arcOf(sector, front, centre);
  if (isOutline_) {
    std::vector<Corner> around = outer;
    // The inner arc is added backwards, so the line runs round the band instead of cutting across
    // it.
    around.insert(around.end(), inner.rbegin(), inner.rend());
    around.push_back(outer.front());
    return stroke(painter, around, kOutlineWidth, color);
  }
  for (std::size_t i = 1; i < outer.size(); ++i)
    painter.shape(std::array{inner[i - 1], outer[i - 1], outer[i], inner[i]}, color);
  // The wheel's spokes and rings cover the other edges.
  if (step_ < fillSteps(slice_)) stroke(painter, outer, 1.5, Color());
}

}  // namespace qn::game_wheel
