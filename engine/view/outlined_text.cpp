#include "engine/view/outlined_text.h"

#include "engine/graphics/painter.h"

namespace qn {

void outlinedText(Painter& painter, const TextLayout& text, Point at, Color color) {
  constexpr Color kEdge{0, 0, 0, 210};
  // The edge has the shape of the letters, and none of the colours of the text's pieces.
  static Quads edge;
  edge.clear();
  Painter shape(edge);
  const Rect clip = painter.clip();
  shape.setClip({clip.x - 1, clip.y - 1, clip.width + 2, clip.height + 2});
  shape.text(text, at, kEdge);
  for (Vertex& vertex : edge) vertex.color = kEdge;
  for (const Point by : {Point{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}})
    painter.quads(edge, by);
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
