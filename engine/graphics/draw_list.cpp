#include "engine/graphics/draw_list.h"

#include <algorithm>

namespace qn {

void DrawList::restart(Color color) {
  ground = color;
  quads.clear();
  batches.clear();
}

void DrawList::add(std::span<const Vertex> more, Atlas& atlas, float scale, bool multiplies) {
  const std::size_t first = quads.size();
  quads.insert(quads.end(), more.begin(), more.end());
  Batch* batch = nullptr;
  for (std::size_t at = first; at + 3 < quads.size(); at += 4) {
    const Vertex& quad = quads[at];
    // A plain quad fits to any texture.
    const int page = quad.flags & Vertex::Plain ? -1 : Atlas::isOwnTexture(quad.page) ? quad.page : 0;
    if (!batch || batch->shader != quad.shader || (page >= 0 && batch->page >= 0 && page != batch->page))
      batch = &batches.emplace_back(Batch{at, at, &atlas, page, quad.shader, multiplies, scale});
    batch->page = std::max(batch->page, page);
    batch->end = at + 4;
  }
}

Rect pixelsOf(const Vertex* quad, float scale, Size target) {
  const auto along = [&](float Vertex::*axis, int size) {
    const auto inside = [&](float units) { return std::min(std::max(0.f, units * scale), static_cast<float>(size)); };
    const float low = inside(std::min(std::min(quad[0].*axis, quad[1].*axis), std::min(quad[2].*axis, quad[3].*axis)));
    const float high = inside(std::max(std::max(quad[0].*axis, quad[1].*axis), std::max(quad[2].*axis, quad[3].*axis)));
    // A pixel is drawn when its middle is covered; the margin allows for rounding.
    return std::pair(static_cast<int>(low + 0.25f), static_cast<int>(high + 0.75f));
  };
  const auto [left, right] = along(&Vertex::x, target.width);
  const auto [top, bottom] = along(&Vertex::y, target.height);
  return {left, top, right - left, bottom - top};
}

bool isUpright(const Vertex* quad) {
  return quad[0].x == quad[3].x && quad[1].x == quad[2].x && quad[0].y == quad[1].y && quad[2].y == quad[3].y &&
         quad[0].u == quad[3].u && quad[1].u == quad[2].u && quad[0].v == quad[1].v && quad[2].v == quad[3].v;
}

}  // namespace qn
