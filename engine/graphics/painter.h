#pragma once

#include <span>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/graphics/font.h"
#include "engine/graphics/image.h"

namespace qn {

/// One corner of a quad, as it goes to the graphics card.
struct Vertex {
  float x, y;
  std::uint16_t u, v;  // texture pixels
  std::uint16_t page;
  std::uint16_t flags;  // see Painter
  Color color;
};

/// Four vertices a quad, ready to be drawn and cheap to copy: what a widget, or a whole window, looked like last time.
using Quads = std::vector<Vertex>;

/// Insets from the four sides.
struct Borders {
  int top = 0, right = 0, bottom = 0, left = 0;
  bool isEmpty() const { return !top && !right && !bottom && !left; }
  friend bool operator==(const Borders&, const Borders&) = default;
};
DESCRIBE(Borders, top, right, bottom, left)

/// Turns pictures, texts and colours into quads. Everything is cut to the clip rectangle here, so that the whole
/// interface goes to the graphics card in one batch.
class Painter {
 public:
  explicit Painter(Quads& out) : out_(out) {}

  void fill(const Rect& area, Color color);
  void outline(const Rect& area, const Borders& widths, Color color);
  /// A part of a picture (none: all of it) stretched over an area.
  void image(const Image& image, const Rect& area, const Rect& part = {}, Color tint = {});
  /// The corners keep their size, the sides stretch or repeat.
  void frame(const Image& image, const Rect& area, const Borders& borders, const Rect& part = {}, Color tint = {},
             bool repeated = false);
  /// Side by side at its own size.
  void tiles(const Image& image, const Rect& area, const Rect& part = {}, Color tint = {});
  void rotated(const Image& image, const Rect& area, double degrees, const Rect& part = {}, Color tint = {});
  void text(const TextLayout& text, Point at, Color color);
  /// Quads made before, moved by an offset.
  void quads(std::span<const Vertex> quads, Point by = {});

  /// What is drawn now is cut to it; it only ever gets smaller until it is put back.
  const Rect& clip() const { return clip_; }
  void setClip(const Rect& clip) { clip_ = clip; }
  double opacity() const { return opacity_; }
  void setOpacity(double opacity) { opacity_ = opacity; }

 private:
  Quads& out_;
  Rect clip_{-100000, -100000, 200000, 200000};
  double opacity_ = 1;
};

}  // namespace qn
