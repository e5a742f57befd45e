#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/graphics/image.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/quads.h"
#include "engine/graphics/text_layout.h"

namespace qn {

/// Turns pictures, texts and colours into quads. Everything is cut to the clip rectangle here, so that the whole
/// interface goes to the graphics card in one batch.
class Painter {
 public:
  explicit Painter(Quads& out) : out_(out) {}

  void fill(const Rect& area, Color color);
  /// Evenly from one colour at the left edge to another at the right one.
  void fade(const Rect& area, Color left, Color right);
  /// Inside the area's edges.
  void outline(const Rect& area, const Borders& widths, Color color);
  /// A part of a picture (none: all of it) stretched over an area.
  void image(const Image& image, const Rect& area, const Rect& part = {}, Color tint = {});
  /// What lies in the atlas without being an image: a framebuffer.
  void region(const Region& region, const Rect& area, Color tint = {});
  /// A nine-slice: the corners keep their size, the sides stretch or repeat.
  void frame(const Image& image, const Rect& area, const Borders& borders, const Rect& part = {}, Color tint = {},
             bool repeated = false);
  /// Side by side at its own size.
  void tiles(const Image& image, const Rect& area, const Rect& part = {}, Color tint = {});
  /// Clockwise around the area's centre.
  void rotated(const Image& image, const Rect& area, double degrees, const Rect& part = {}, Color tint = {});
  void text(const TextLayout& text, Point at, Color color);
  /// A corner of a convex polygon; fractions of a unit count.
  struct Corner {
    double x, y;
  };
  void shape(std::span<const Corner> corners, Color color);
  /// With smooth edges, at any slant.
  void line(Corner from, Corner to, double width, Color color);
  /// Quads made before, moved by an offset.
  void quads(std::span<const Vertex> quads, Point by = {});

  /// The clip rectangle; it only shrinks until it is restored.
  const Rect& clip() const { return clip_; }
  void setClip(const Rect& clip) { clip_ = clip; }
  double opacity() const { return opacity_; }
  void setOpacity(double opacity) { opacity_ = opacity; }
  /// Whether enlarged pictures are smoothed; without, their pixels keep their edges.
  void setSmooth(bool on) { smooth_ = on; }
  /// How pictures are coloured from now on: a name of Shaders. Plainly for an empty or unknown one.
  void setShader(std::string_view name);

 private:
  struct Box {
    float left, top, right, bottom;
    static Box of(const Rect& r) {
      return {static_cast<float>(r.x), static_cast<float>(r.y), static_cast<float>(r.right()),
              static_cast<float>(r.bottom())};
    }
  };
  /// Without a picture.
  Vertex plain(Color color) const { return Region().vertex(color, Vertex::Plain, shader_); }
  /// Its picture is the whole part; both are cut alike.
  void add(Box at, Box texels, Vertex vertex);
  void part(const Image& image, const Box& at, const Box& part, Color tint);
  void repeat(const Image& image, const Box& at, const Box& part, Color tint);
  void polygon(std::span<const Vertex> corners);
  Color faded(Color color) const { return opacity_ >= 1 ? color : color.withAlpha(opacity_ > 0 ? opacity_ : 0); }

  Quads& out_;
  Rect clip_{-100000, -100000, 200000, 200000};
  double opacity_ = 1;
  bool smooth_ = true;
  std::uint8_t shader_ = 0;
};

}  // namespace qn
