/*
 * Stores a limited run of values for each line and draws them as curves over one common scale.
 * Values enter through addValue, which drops the oldest when the line is full. At each paint,
 * range looks through all the lines anew, and paintLine maps their values into the room left below
 * the title.
 */
#include "engine/view/line_graph.h"

#include <cmath>

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/graphics/painter.h"

namespace qn {
namespace {

/// The next of 10, 20, 50, 100 and so on.
double roundAbove(double value) {
  // The limit of 10 keeps zero and negative values away from the logarithm and makes 10 the
  // smallest result. For 45 the power is 10 and 5 * 10 fits; for 60 no step does, so it is 100. A
  // round value such as 200 stays as it is.
  const double power = std::pow(10, std::floor(std::log10(std::max(value, 10.0))));
  for (const double step : {1, 2, 5})
    if (step * power >= value) return step * power;
  return 10 * power;
}

/// With "scaled: true" in its layout, the scale runs from 0 to a round number, which is written above it.
bool isScaled(const LineGraph& graph) { return graph.field("scaled").isTrue(); }

}  // namespace

Class& LineGraph::type() {
  static Class c = Class::of<LineGraph>("UILineGraph", Widget::type())
                       .operation("addLine", &LineGraph::addLine)
                       .operation("lineCount", &LineGraph::lineCount)
                       .operation("setLineWidth", &LineGraph::setLineWidth)
                       .operation("setLineColor", &LineGraph::setLineColor)
                       .operation("addValue", &LineGraph::addValue)
                       .property("capacity", &LineGraph::capacity, &LineGraph::setCapacity)
                       .operation("clear", &LineGraph::clear)
                       .property("title", &LineGraph::title, &LineGraph::setTitle);
  return c;
}

int LineGraph::addLine() {
  // The colour is taken from the looks of this moment; a later change of those does not reach the
  // line.
  lines_.push_back({.color = looks().color});
  return lineCount();
}

void LineGraph::setLineWidth(int line, double pixels) {
  if (Line* l = find(line)) l->width = std::clamp(pixels, 0.5, 20.0), repaint();
}

void LineGraph::setLineColor(int line, Color color) {
  if (Line* l = find(line)) l->color = color, repaint();
}

void LineGraph::addValue(int line, double value) {
  Line* l = find(line);
  // A single infinity or NaN would spoil the scale for all lines.
  if (!l || !std::isfinite(value)) return;
  l->values.push_back(value);
  // One removal is enough, since setCapacity has already cut every line to size.
  if (l->values.size() > capacity_) l->values.pop_front();
  repaint();
}

void LineGraph::setCapacity(int points) {
  // At least two points, so that a full line still has a stretch to draw.
  capacity_ = static_cast<std::size_t>(std::max(points, 2));
  for (Line& line : lines_)
    if (line.values.size() > capacity_)
      line.values.erase(line.values.begin(), line.values.end() - static_cast<std::ptrdiff_t>(capacity_));
  repaint();
}

void LineGraph::clear() {
  for (Line& line : lines_) line.values.clear();
  repaint();
}

void LineGraph::setTitle(std::string title) {
  if (title == title_) return;
  title_ = std::move(title);
  repaint();
}

LineGraph::Range LineGraph::range() const {
  // Without the flag, the initial 0 would count as a value: 40 to 60 must give that range, not 0
  // to 60. If scaled, the same values give 0 to 100. Without any values it is 0 to 0, or 0 to 10
  // if scaled.
  bool isFirst = true;
  Range range;
  for (const Line& line : lines_)
    for (double value : line.values) {
      range = isFirst ? Range{value, value} : Range{std::min(range.low, value), std::max(range.high, value)};
      isFirst = false;
    }
  return isScaled(*this) ? Range{std::min(range.low, 0.0), roundAbove(range.high)} : range;
}

void LineGraph::paintContent(Painter& painter) {
  Rect room = paddingRect();
  const Range range = this->range();
  const bool isScaled = qn::isScaled(*this);
  if (isScaled || !title_.empty()) {
    const TextLayout title(title_, looks().font);
    painter.text(title, {room.center().x - title.size().width / 2, room.y}, looks().color);
    const TextLayout top(isScaled ? tr(roundToWhole(range.high)) : "", looks().font);
    painter.text(top, {room.x + 1, room.y}, looks().color);
    // Title and scale number share one row, so the taller one decides how much the curves lose.
    const int height = std::max(title.size().height, top.size().height);
    room = {room.x, room.y + height, room.width, room.height - height};
  }
  // The title may have used up all the height of a small graph.
  if (room.isEmpty()) return;
  if (isScaled) {
    Color faint = looks().color;
    faint.a = 40;
    for (const int y : {room.y, room.center().y}) painter.fill({room.x, y, room.width, 1}, faint);
  }
  for (const Line& line : lines_) paintLine(painter, line, room, range);
}

void LineGraph::paintLine(Painter& painter, const Line& line, const Rect& room, const Range& range) const {
  const auto count = static_cast<int>(line.values.size());
  if (count == 0) return;
  // Half the line's width is left free above and below, so a thick line stays inside the room at
  // both ends of the range.
  const double height = room.height - line.width, spread = range.high - range.low;
  const auto y = [&](double value) {
    // Equal values have no spread to divide by and are drawn at half height.
    const double share = spread > 0 ? (value - range.low) / spread : 0.5;
    return room.bottom() - line.width / 2 - share * height;
  };
  // Of values that lie closer than pixels, the highest of each pixel is drawn.
  const int steps = std::min(count - 1, std::max(room.width, 1));
  Painter::Corner before{static_cast<double>(room.x), y(line.values.front())};
  // A single value has no second point, so it becomes a level line across the room.
  if (count == 1)
    painter.line(before, {static_cast<double>(room.right()), y(line.values.front())}, line.width, line.color);
  for (int i = 1; i <= steps; ++i) {
    // Each step takes the values after the last index up to its own, so none is skipped or used
    // twice. With 1000 values on 100 pixels, step 1 covers values 1 to 9 and step 2 covers 10 to
    // 19. With fewer values than pixels, each step has exactly one. The product is formed in 64
    // bits, as it could outgrow an int.
    const auto index = [&](int step) { return static_cast<std::ptrdiff_t>(std::int64_t(step) * (count - 1) / steps); };
    const double highest =
        *std::max_element(line.values.begin() + index(i - 1) + 1, line.values.begin() + index(i) + 1);
    const Painter::Corner next{room.x + static_cast<double>(room.width) * i / steps, y(highest)};
    painter.line(before, next, line.width, line.color);
    before = next;
  }
}

}  // namespace qn
