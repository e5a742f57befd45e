/*
 * Gathers quads into one list for drawing: those outside the picture are dropped, the rest are
 * joined into batches of one shader and texture. The entry areas[i] belongs to the four vertices
 * from quads[4 * i], and batches index the same vertices, so the three vectors must grow together.
 */
#include "engine/graphics/draw_list.h"

#include <algorithm>

namespace qn {

namespace {

/// The pixels that a quad may touch along one axis: the first, and how many.
template <float Vertex::*axis>
std::pair<int, int> spanOf(const Vertex* quad, float scale, int size) {
  const auto inside = [&](float units) { return std::min(std::max(0.f, units * scale), static_cast<float>(size)); };
  const float a = quad[0].*axis, b = quad[1].*axis, c = quad[2].*axis, d = quad[3].*axis;
  // A pixel is drawn when its middle is covered; the margin allows for rounding.
  const auto first = static_cast<int>(inside(std::min(std::min(a, b), std::min(c, d))) + 0.25f);
  // From 10.3 to 12.6 pixels, first is int(10.55) = 10 and the end int(13.35) = 13, so the width
  // is 3.
  return {first, static_cast<int>(inside(std::max(std::max(a, b), std::max(c, d))) + 0.75f) - first};
}

}  // namespace

void DrawList::restart(Color color) {
  ground = color;
  quads.clear();
  areas.clear();
  batches.clear();
}

void DrawList::add(std::span<const Vertex> more, Atlas& atlas, float scale, bool multiplies, Size picture) {
  // Each call starts its own batch, since atlas and scale may differ.
  Batch* batch = nullptr;
  const Vertex* uncopied = more.data();
  const Vertex* const end = more.data() + more.size() / 4 * 4;
  for (const Vertex* quad = more.data(); quad != end; quad += 4) {
    const auto [left, width] = spanOf<&Vertex::x>(quad, scale, picture.width);
    const auto [top, height] = spanOf<&Vertex::y>(quad, scale, picture.height);
    if (width <= 0 || height <= 0) {
      if (uncopied != quad) quads.insert(quads.end(), uncopied, quad);
      uncopied = quad + 4;
      continue;
    }
    // The vertex index that this quad will have; quads itself lags behind until the run from
    // uncopied is inserted.
    const std::size_t at = areas.size() * 4;
    areas.push_back({left, top, width, height});
    // A plain quad fits to any texture.
    const int page = quad->flags & Vertex::Plain ? -1 : Atlas::isOwnTexture(quad->page) ? quad->page : 0;
    if (!batch || batch->shader != quad->shader || (page >= 0 && batch->page >= 0 && page != batch->page))
      batch = &batches.emplace_back(Batch{at, at, &atlas, page, quad->shader, multiplies, scale});
    // A batch of plain quads, still at -1, takes the page of its first textured quad.
    batch->page = std::max(batch->page, page);
    batch->end = at + 4;
  }
  quads.insert(quads.end(), uncopied, end);
}

bool isUpright(const Vertex* quad) {
  return quad[0].x == quad[3].x && quad[1].x == quad[2].x && quad[0].y == quad[1].y && quad[2].y == quad[3].y &&
         quad[0].u == quad[3].u && quad[1].u == quad[2].u && quad[0].v == quad[1].v && quad[2].v == quad[3].v;
}

}  // namespace qn
