#include "engine/view/outlined_text.h"

namespace qn {

void outlinedText(Painter& painter, const TextLayout& text, Point at, Color color) {
  constexpr Color kEdge{0, 0, 0, 200};
  for (const Point by : {Point{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) painter.text(text, at + by, kEdge);
  painter.text(text, at, color);
}

}  // namespace qn
