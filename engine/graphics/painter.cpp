/*
 * Turns drawing calls into quads, four vertices each, that are cut to clip_ and appended to out_.
 * Upright boxes go through add, which cuts box and texels together; turned, slanted or shaded ones
 * go through polygon, which cuts by the clip's four sides and splits the rest into quads.
 * Pictures, tiles and frames come down to part, which maps picture units to texture pixels.
 * Shader, smoothing and opacity are written into the vertices as they are made, so changing them
 * leaves earlier quads alone.
 */
#include "engine/graphics/painter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/graphics/scale.h"
#include "engine/graphics/shaders.h"

namespace qn {

namespace {

Rect wholeOf(const Image& image, const Rect& part) {
  return part == Rect() ? Rect{0, 0, image.size().width, image.size().height} : part;
}

// Clamped first, because converting a float that the integer type cannot hold is undefined.
std::uint16_t texel(float value) { return static_cast<std::uint16_t>(std::clamp(value, 0.f, 65535.f)); }

}  // namespace

void Painter::setShader(std::string_view name) { shader_ = Shaders::the().numberOf(name); }

// Cuts the box to the clip and moves the texels in proportion. A box from 0 to 100 with texels 0
// to 50 has perX 0.5; with the clip's left edge at 20, the box starts at 20 and its texels at 10.
// Empty boxes leave early, which also keeps the divisors from being zero.
void Painter::add(Box at, Box texels, Vertex vertex) {
  const Box clip = Box::of(clip_);
  if (at.left >= clip.right || at.top >= clip.bottom || at.right <= clip.left || at.bottom <= clip.top ||
      at.left >= at.right || at.top >= at.bottom || clip_.isEmpty())
    return;
  const float perX = (texels.right - texels.left) / (at.right - at.left);
  const float perY = (texels.bottom - texels.top) / (at.bottom - at.top);
  // The texels move first, since they need the edge as it was before the cut.
  if (at.left < clip.left) texels.left += (clip.left - at.left) * perX, at.left = clip.left;
  if (at.top < clip.top) texels.top += (clip.top - at.top) * perY, at.top = clip.top;
  if (at.right > clip.right) texels.right -= (at.right - clip.right) * perX, at.right = clip.right;
  if (at.bottom > clip.bottom) texels.bottom -= (at.bottom - clip.bottom) * perY, at.bottom = clip.bottom;

  const std::size_t first = out_.size();
  out_.resize(first + 4, vertex);
  Vertex* corner = &out_[first];
  // Corners run clockwise from the upper left; quads relies on this order to recognize an upright
  // box.
  corner[0].x = corner[3].x = at.left;
  corner[1].x = corner[2].x = at.right;
  corner[0].y = corner[1].y = at.top;
  corner[2].y = corner[3].y = at.bottom;
  corner[0].u = corner[3].u = texels.left;
  corner[1].u = corner[2].u = texels.right;
  corner[0].v = corner[1].v = texels.top;
  corner[2].v = corner[3].v = texels.bottom;
}

void Painter::fill(const Rect& area, Color color) {
  color = faded(color);
  if (!color.a || area.isEmpty()) return;
  // On whole screen pixels, so that what lies side by side leaves no bright line between.
  Box box = Box::of(area);
  const auto scale = static_cast<float>(screenScale());
  // At scale 1.5 an edge at 3 lies on screen pixel 4.5, becomes 5 and goes back to 3.33 units.
  // Neighbors that share an edge round it alike.
  for (float* edge : {&box.left, &box.top, &box.right, &box.bottom}) *edge = std::floor(*edge * scale + 0.5f) / scale;
  add(box, {}, plain(color));
}

// Goes through polygon, as add gives all four corners one color.
void Painter::fade(const Rect& area, Color left, Color right) {
  const Box box = Box::of(area);
  Vertex corners[] = {plain(faded(left)), plain(faded(right)), plain(faded(right)), plain(faded(left))};
  corners[0].x = corners[3].x = box.left;
  corners[1].x = corners[2].x = box.right;
  corners[0].y = corners[1].y = box.top;
  corners[2].y = corners[3].y = box.bottom;
  polygon(corners);
}

void Painter::outline(const Rect& area, const Borders& widths, Color color) {
  color = faded(color);
  if (!color.a || area.isEmpty() || widths.isEmpty()) return;
  // Equal widths look equal: each is a whole number of screen pixels.
  const double scale = screenScale();
  // At scale 1.5 a width of 1 becomes 2 screen pixels, or 1.33 units. The area's own size is the
  // upper limit.
  const auto thick = [&](int width, int room) {
    return width <= 0
               ? 0.f
               : static_cast<float>(std::min<double>(std::max(1.0, std::floor(width * scale + 0.5)) / scale, room));
  };
  const Box out = Box::of(area);
  const float top = thick(widths.top, area.height), bottom = thick(widths.bottom, area.height);
  Vertex vertex = plain(color);
  vertex.flags |= Vertex::Aligned;
  // The top and bottom strips take the full width and the side strips what lies between, so no
  // corner is painted twice, which would show in a translucent color. At scale 1, an area 3 high
  // with borders of 2 has its top at 0 to 2 and its bottom at 2 to 3; the sides come out empty and
  // add drops them.
  add({out.left, out.top, out.right, out.top + top}, {}, vertex);
  add({out.left, std::max(out.bottom - bottom, out.top + top), out.right, out.bottom}, {}, vertex);
  add({out.left, out.top + top, out.left + thick(widths.left, area.width), out.bottom - bottom}, {}, vertex);
  add({std::max(out.right - thick(widths.right, area.width), out.left + thick(widths.left, area.width)), out.top + top,
       out.right, out.bottom - bottom},
      {}, vertex);
}

void Painter::part(const Image& image, const Box& at, const Box& part, Color tint) {
  // Has to come before density(), which is right only once the region was asked for.
  const Region& region = image.region();
  if (region.isEmpty() || !tint.a) return;
  const auto density = static_cast<float>(image.density());
  // What a clip names beyond the picture is not there.
  const auto u = [&](float x) { return region.x + std::clamp(x * density, 0.f, static_cast<float>(region.width)); };
  const auto v = [&](float y) { return region.y + std::clamp(y * density, 0.f, static_cast<float>(region.height)); };
  const Box texels{u(part.left), v(part.top), u(part.right), v(part.bottom)};
  if (texels.left >= texels.right || texels.top >= texels.bottom) return;
  Vertex vertex{};
  // These bounds cover the whole piece, rounded outwards. They stay so when add cuts the quad,
  // since that changes only positions, u and v.
  vertex.left = texel(std::floor(texels.left));
  vertex.top = texel(std::floor(texels.top));
  vertex.right = texel(std::ceil(texels.right));
  vertex.bottom = texel(std::ceil(texels.bottom));
  vertex.page = region.page;
  vertex.flags = smooth_ ? 0 : Vertex::Sharp;
  vertex.shader = shader_;
  vertex.color = tint;
  add(at, texels, vertex);
}

void Painter::image(const Image& image, const Rect& area, const Rect& clip, Color tint) {
  const Rect from = wholeOf(image, clip);
  // Tested before part asks for the region, so a picture outside the clip is not loaded for this.
  if (area.isEmpty() || from.isEmpty() || !area.intersects(clip_)) return;
  // part and repeat take the tint as it comes, so their callers fade it, once.
  part(image, Box::of(area), Box::of(from), faded(tint));
}

void Painter::region(const Region& region, const Rect& area, Color tint) {
  tint = faded(tint);
  if (region.isEmpty() || area.isEmpty() || !tint.a) return;
  add(Box::of(area), Box::of({region.x, region.y, region.width, region.height}),
      region.vertex(tint, smooth_ ? 0 : Vertex::Sharp, shader_));
}

void Painter::repeat(const Image& image, const Box& at, const Box& from, Color tint) {
  const float width = from.right - from.left, height = from.bottom - from.top;
  if (width <= 0 || height <= 0) return;
  // Where one pixel is repeated, stretching it looks the same.
  const float stepX = width <= 1 ? at.right - at.left : width, stepY = height <= 1 ? at.bottom - at.top : height;
  if (stepX <= 0 || stepY <= 0) return;
  // Skips whole tiles before the clip but stays on the grid: start 0, step 10 and clip 35 give 30.
  const auto firstIn = [](float start, float step, int clip) {
    return start + std::max(0.f, std::floor((static_cast<float>(clip) - start) / step)) * step;
  };
  const float right = std::min(at.right, static_cast<float>(clip_.right()));
  const float bottom = std::min(at.bottom, static_cast<float>(clip_.bottom()));
  const float left = firstIn(at.left, stepX, clip_.x), top = firstIn(at.top, stepY, clip_.y);
  const float columns = std::ceil((right - left) / stepX), rows = std::ceil((bottom - top) / stepY);
  // Written this way round so that NaN leaves here too.
  if (!(columns > 0 && rows > 0)) return;
  constexpr float kMostTiles = 100'000;  // more are asked for only by a script that sets sizes beyond any screen
  if (columns * rows > kMostTiles) return part(image, at, from, tint);
  for (float row = 0; row < rows; ++row)
    for (float column = 0; column < columns; ++column) {
      const float x = left + column * stepX, y = top + row * stepY;
      // With tiles of 10 and the box ending at 75, the one at 70 shows half. The same share is
      // taken of the piece, so it is cut, not squeezed.
      const float shownX = std::min(1.f, (at.right - x) / stepX), shownY = std::min(1.f, (at.bottom - y) / stepY);
      part(image, {x, y, x + stepX * shownX, y + stepY * shownY},
           {from.left, from.top, from.left + width * shownX, from.top + height * shownY}, tint);
    }
}

void Painter::tiles(const Image& image, const Rect& area, const Rect& clip, Color tint) {
  const Rect from = wholeOf(image, clip);
  if (area.isEmpty() || from.isEmpty() || !area.intersects(clip_)) return;
  repeat(image, Box::of(area), Box::of(from), faded(tint));
}

void Painter::frame(const Image& image, const Rect& area, const Borders& borders, const Rect& clip, Color tint,
                    bool repeated) {
  const Rect from = wholeOf(image, clip);
  if (area.isEmpty() || from.isEmpty() || !area.intersects(clip_)) return;
  tint = faded(tint);
  // In an area too small for both, each border gives way in its measure.
  const auto cuts = [](int start, int size, int first, int last, int room) {
    const float share = first + last > room ? static_cast<float>(room) / static_cast<float>(first + last) : 1.f;
    return std::array{static_cast<float>(start), start + std::min(first, size) * share,
                      start + size - std::min(last, size) * share, static_cast<float>(start + size)};
  };
  const auto x = cuts(area.x, area.width, borders.left, borders.right, area.width);
  const auto y = cuts(area.y, area.height, borders.top, borders.bottom, area.height);
  // The picture gives way by the smaller of both sizes, so a small area cuts its borders instead
  // of squeezing them: in the case above, a picture 30 wide gives 0 to 5 and 25 to 30.
  const auto u = cuts(from.x, from.width, borders.left, borders.right, std::min(area.width, from.width));
  const auto v = cuts(from.y, from.height, borders.top, borders.bottom, std::min(area.height, from.height));
  for (std::size_t row = 0; row < 3; ++row)
    for (std::size_t column = 0; column < 3; ++column) {
      const Box at{x[column], y[row], x[column + 1], y[row + 1]}, piece{u[column], v[row], u[column + 1], v[row + 1]};
      if (at.left >= at.right || at.top >= at.bottom) continue;
      if (repeated && (row == 1 || column == 1))
        repeat(image, at, piece, tint);
      else
        part(image, at, piece, tint);
    }
}

void Painter::rotated(const Image& image, const Rect& area, double degrees, const Rect& clip, Color tint) {
  if (degrees == 0) return this->image(image, area, clip, tint);
  if (area.isEmpty()) return;
  // Painted straight and whole, then turned and cut.
  Quads straight;
  // This painter gets neither the clip nor the opacity of the outer one: the cut has to wait until
  // the picture is turned, and the tint is faded below before it is handed over.
  Painter painter(straight);
  painter.smooth_ = smooth_;
  painter.shader_ = shader_;
  painter.image(image, area, clip, faded(tint));
  const double angle = degrees * std::numbers::pi / 180, sine = std::sin(angle), cosine = std::cos(angle);
  const double middleX = area.x + area.width / 2.0, middleY = area.y + area.height / 2.0;
  for (Vertex& vertex : straight) {
    vertex.flags |= Vertex::Turned;
    // Positive angles turn clockwise, as y grows downwards: at 90 degrees a point 10 to the right
    // of the middle goes 10 below it.
    const double x = vertex.x - middleX, y = vertex.y - middleY;
    vertex.x = static_cast<float>(middleX + x * cosine - y * sine);
    vertex.y = static_cast<float>(middleY + x * sine + y * cosine);
  }
  polygon(straight);
}

// Expects the corners of a convex shape in their order around it, because the fan at the end would
// paint beyond a hollow one. New corners copy page, flags and shader from a neighbor, so all
// corners have to agree in these.
void Painter::polygon(std::span<const Vertex> corners) {
  if (corners.size() < 3 || clip_.isEmpty()) return;
  const auto between = [](const Vertex& a, const Vertex& b, float share) {
    Vertex out = a;
    out.x += (b.x - a.x) * share;
    out.y += (b.y - a.y) * share;
    out.u += (b.u - a.u) * share;
    out.v += (b.v - a.v) * share;
    out.color.a = static_cast<std::uint8_t>(a.color.a + (b.color.a - a.color.a) * share);
    return out;
  };
  // Cut by one side of the clip after the other.
  Quads shape(corners.begin(), corners.end());
  const auto cut = [&](auto inside) {
    Quads rest;
    for (std::size_t i = 0; i < shape.size(); ++i) {
      const Vertex& a = shape[i];
      const Vertex& b = shape[(i + 1) % shape.size()];
      const float distanceA = inside(a), distanceB = inside(b);
      if (distanceA >= 0) rest.push_back(a);
      // The signs differ here, so the divisor is not zero. From 10 inside to 30 outside, the share
      // is 10 / 40 = 0.25.
      if ((distanceA >= 0) != (distanceB >= 0)) rest.push_back(between(a, b, distanceA / (distanceA - distanceB)));
    }
    shape.swap(rest);
  };
  cut([&](const Vertex& v) { return v.x - static_cast<float>(clip_.x); });
  cut([&](const Vertex& v) { return static_cast<float>(clip_.right()) - v.x; });
  cut([&](const Vertex& v) { return v.y - static_cast<float>(clip_.y); });
  cut([&](const Vertex& v) { return static_cast<float>(clip_.bottom()) - v.y; });
  // A fan around corner 0, two triangles to a quad. Five corners give 0 1 2 3 and 0 3 4 4, where
  // the repeated corner leaves the second triangle empty.
  for (std::size_t i = 1; i + 1 < shape.size(); i += 2)
    for (std::size_t corner : {std::size_t{0}, i, i + 1, std::min(i + 2, shape.size() - 1)})
      out_.push_back(shape[corner]);
}

void Painter::shape(std::span<const Corner> corners, Color color) {
  color = faded(color);
  if (!color.a) return;
  Quads outline;
  for (const Corner& corner : corners) {
    Vertex& vertex = outline.emplace_back(plain(color));
    vertex.x = static_cast<float>(corner.x), vertex.y = static_cast<float>(corner.y);
  }
  polygon(outline);
}

void Painter::line(Corner from, Corner to, double width, Color color) {
  color = faded(color);
  const double length = std::hypot(to.x - from.x, to.y - from.y);
  if (!color.a || length == 0 || width <= 0) return;
  // A core, and a seam on both sides that fades out over one screen pixel.
  const double seam = 1 / screenScale(), core = std::max(width - seam, 0.0) / 2;
  const double acrossX = (from.y - to.y) / length, acrossY = (to.x - from.x) / length;
  const double sides[] = {-core - seam, -core, core, core + seam};
  const auto at = [&](Corner end, int side) {
    Vertex vertex = plain(side == 0 || side == 3 ? color.withAlpha(0) : color);
    vertex.x = static_cast<float>(end.x + acrossX * sides[side]);
    vertex.y = static_cast<float>(end.y + acrossY * sides[side]);
    return vertex;
  };
  for (int side = 0; side < 3; ++side)
    polygon(std::array{at(from, side), at(to, side), at(to, side + 1), at(from, side + 1)});
}

void Painter::text(const TextLayout& text, Point at, Color color) {
  const auto& lines = text.lines();
  color = faded(color);
  if (!color.a || lines.empty()) return;
  // A binary search, so the lines have to run from top to bottom. Half a height is added for
  // glyphs that hang below their line: one 20 high counts until 30 below its top.
  auto line = std::ranges::partition_point(
      lines, [&](const TextLayout::Line& l) { return at.y + l.top + l.height + l.height / 2 <= clip_.y; });
  const double scale = screenScale();
  for (; line != lines.end() && at.y + line->top < clip_.bottom(); ++line) {
    // The exact sum is kept and only the painted place is rounded, so errors do not add up: at
    // scale 1, advances of 480 paint at 0, 8, 15 and 23.
    std::int64_t pen = 0;  // 1/64 of a unit
    const std::size_t end = line->first + line->length;
    for (TextReader reader(text, line->first); reader.position() < end; reader.next()) {
      const int character = reader.character();
      const Font& font = reader.font();
      const auto* run = reader.run();
      const int advance = font.advance(character);
      const float x =
          static_cast<float>(at.x + line->left + std::floor(static_cast<double>(pen) * scale / 64 + 0.5) / scale);
      pen += advance;
      if (x >= static_cast<float>(clip_.right())) break;
      // Puts all fonts of a line on one baseline: with an ascent of 12 for the line and 9 for the
      // font, the glyphs start 3 lower.
      const float top = static_cast<float>(at.y + line->top + line->ascent - font.ascent());
      const Font::Glyph& glyph = font.glyph(character);
      const Region& region = glyph.region;
      Vertex vertex =
          region.vertex(run && !run->isPlain ? faded(run->color) : color, Vertex::Aligned | Vertex::Letter, shader_);
      // An empty glyph has still moved the pen and can be underlined.
      if (!region.isEmpty())
        add({x + glyph.x, top + glyph.y, x + glyph.x + glyph.width, top + glyph.y + glyph.height},
            Box::of({region.x, region.y, region.width, region.height}), vertex);
      if (font.isUnderlined() || (run && run->isUnderlined)) {
        const auto thickness = static_cast<float>(std::max(1.0, std::floor(scale + 0.5)) / scale);
        const float y = top + static_cast<float>(font.ascent()) + thickness;
        vertex.flags |= Vertex::Plain;
        add({x, y, x + static_cast<float>(advance) / 64, y + thickness}, {}, vertex);
      }
    }
  }
}

void Painter::quads(std::span<const Vertex> quads, Point by) {
  const auto dx = static_cast<float>(by.x), dy = static_cast<float>(by.y);
  // A remainder of fewer than four vertices is left out.
  for (std::size_t i = 0; i + 3 < quads.size(); i += 4) {
    Vertex corners[4];
    float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (std::size_t c = 0; c < 4; ++c) {
      corners[c] = quads[i + c];
      corners[c].x += dx;
      corners[c].y += dy;
      if (opacity_ < 1) corners[c].color = faded(corners[c].color);
      left = std::min(left, corners[c].x);
      right = std::max(right, corners[c].x);
      top = std::min(top, corners[c].y);
      bottom = std::max(bottom, corners[c].y);
    }
    if (left >= static_cast<float>(clip_.x) && top >= static_cast<float>(clip_.y) &&
        right <= static_cast<float>(clip_.right()) && bottom <= static_cast<float>(clip_.bottom())) {
      out_.insert(out_.end(), corners, corners + 4);
    } else if (corners[0].x == corners[3].x && corners[0].y == corners[1].y && corners[1].x == corners[2].x) {
      add({left, top, right, bottom}, {corners[0].u, corners[0].v, corners[2].u, corners[2].v}, corners[0]);
    } else {
      // What is turned or slanted cannot be cut as a box.
      polygon(corners);
    }
  }
}

}  // namespace qn
