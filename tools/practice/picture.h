#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace qn::art {

inline constexpr Color kClear{0, 0, 0, 0};

/// Pixels to work on; those outside are transparent.
struct Picture {
  int width = 0, height = 0;
  std::vector<Color> pixels;

  Picture() = default;
  Picture(int width, int height, Color fill = kClear)
      : width(width), height(height), pixels(std::size_t(width) * height, fill) {}

  bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
  Color get(int x, int y) const { return contains(x, y) ? pixels[std::size_t(y) * width + x] : kClear; }
  void set(int x, int y, Color color) {
    if (contains(x, y)) pixels[std::size_t(y) * width + x] = color;
  }
  /// Changes every pixel that can be seen.
  template <class F>
  void each(F&& change) {
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        if (Color& color = pixels[std::size_t(y) * width + x]; color.a > 0) change(x, y, color);
  }
};

Color mix(Color a, Color b, double share);
/// Brightness as eyes see it, 0 to 1.
double luminance(Color color);
/// A colour made lighter (above 1) or darker.
Color lit(Color color, double light);

Picture mirrored(const Picture& picture);
Picture cropped(const Picture& picture, int x, int y, int width, int height);
/// Twice as large, with its diagonals kept smooth.
Picture doubled(const Picture& picture);
/// Lays one picture over another.
void paint(Picture& onto, const Picture& picture, int x, int y);
/// The smallest rectangle around what can be seen.
Rect visiblePart(const Picture& picture);

/// Evenly distributed numbers from 0 to 1 that depend only on the position, so that the output is reproducible.
double noiseAt(int x, int y, int seed);
/// Smooth value noise that repeats after `period` pixels.
double softNoise(double x, double y, int period, int cell, int seed);

}  // namespace qn::art
