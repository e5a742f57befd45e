#include "engine/view/outlined_text.h"

namespace qn {

void outlinedText(Painter& painter, const TextLayout& text, Point at, Color color) {
  constexpr Color kEdge{0, 0, 0, 150};
  for (const Point by : {Point{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) painter.text(text, at + by, kEdge);
  painter.text(text, at, color);
}

void enlarge(std::span<Vertex> quads, Point from, double scale) {
  if (scale == 1) return;
  const auto x = static_cast<float>(from.x), y = static_cast<float>(from.y), by = static_cast<float>(scale);
  for (Vertex& vertex : quads) {
    vertex.x = x + (vertex.x - x) * by;
    vertex.y = y + (vertex.y - y) * by;
  }
}

}  // namespace qn
