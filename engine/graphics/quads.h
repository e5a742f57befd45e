#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/geometry.h"

namespace qn {

/// One corner of a quad, as it goes to the graphics card.
struct Vertex {
  enum Flag : std::uint8_t {
    Plain = 1,    // only the colour, no picture
    Sharp = 2,    // enlarged pixels keep their edges
    Aligned = 4,  // lies on whole screen pixels at every scale: letters, thin lines
    Letter = 8,   // light ones are strengthened: thin strokes pale on dark ground
    Turned = 16,  // its slanted edges are smoothed
  };

  float x, y;  // units of layouts
  float u, v;  // texture pixels
  // The texture coordinates are clamped to this rectangle, so that neighbouring pictures never bleed in.
  std::uint16_t left = 0, top = 0, right = 0, bottom = 0;
  std::uint16_t page = 0;  // see Region
  std::uint8_t flags = 0;
  std::uint8_t shader = 0;  // see Shaders
  Color color;
};
static_assert(sizeof(Vertex) == 32);

/// Four vertices a quad, clockwise, ready to be drawn and cheap to copy: what a widget, or a whole window, looked like
/// last time.
using Quads = std::vector<Vertex>;

/// Where pixels lie in an atlas: a page and a rectangle of it, in texture pixels.
struct Region {
  std::uint16_t page = 0;
  std::uint16_t x = 0, y = 0, width = 0, height = 0;
  bool isEmpty() const { return !width || !height; }
  /// A vertex that is clamped to this region.
  Vertex vertex(Color color, std::uint8_t flags, std::uint8_t shader) const {
    return {.left = x,
            .top = y,
            .right = static_cast<std::uint16_t>(x + width),
            .bottom = static_cast<std::uint16_t>(y + height),
            .page = page,
            .flags = flags,
            .shader = shader,
            .color = color};
  }
};

}  // namespace qn
