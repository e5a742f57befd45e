/*
 * Basic work on pixels: mixing and lighting colours, copying and layering pictures, finding what
 * is visible in them, and noise that can be repeated. Loops may run past a picture's edge, because
 * Picture::get answers with transparency there and Picture::set does nothing. Apart from paint,
 * which changes its target in place, the functions return new values.
 */
#include "tools/practice/picture.h"

#include <algorithm>
#include <cmath>

namespace qn::art {

// A share of 0 gives a and 1 gives b, and the alpha is a's throughout. Shares must stay within 0
// and 1 for the result to fit a byte; 200 to 100 at 0.25 gives 175.
Color mix(Color a, Color b, double share) {
  const auto part = [share](int from, int to) { return static_cast<std::uint8_t>(from + (to - from) * share + 0.5); };
  return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), a.a};
}

double luminance(Color c) { return (0.30 * c.r + 0.59 * c.g + 0.11 * c.b) / 255; }

Color lit(Color c, double light) {
  const auto part = [light](int value) { return static_cast<std::uint8_t>(std::clamp(value * light, 0.0, 255.0)); };
  return {part(c.r), part(c.g), part(c.b), c.a};
}

Picture mirrored(const Picture& picture) {
  Picture out = picture;
  for (int y = 0; y < picture.height; ++y) {
    const auto row = out.pixels.begin() + std::size_t(y) * out.width;
    std::reverse(row, row + out.width);
  }
  return out;
}

Picture cropped(const Picture& picture, int x, int y, int width, int height) {
  Picture out(width, height);
  for (int j = 0; j < height; ++j)
    for (int i = 0; i < width; ++i) out.set(i, j, picture.get(x + i, y + j));
  return out;
}

Picture doubled(const Picture& p) {
  Picture out(p.width * 2, p.height * 2);
  for (int y = 0; y < p.height; ++y) {
    for (int x = 0; x < p.width; ++x) {
      const Color c = p.get(x, y), up = p.get(x, y - 1), left = p.get(x - 1, y), right = p.get(x + 1, y),
                  down = p.get(x, y + 1);
      // Without this test a lone dot would vanish, as its equal neighbours would claim all four
      // corners. Here up equals down, so it stays a full block of its own colour.
      const bool edge = up != down && left != right;
      out.set(2 * x, 2 * y, edge && left == up ? left : c);
      out.set(2 * x + 1, 2 * y, edge && up == right ? right : c);
      out.set(2 * x, 2 * y + 1, edge && left == down ? left : c);
      out.set(2 * x + 1, 2 * y + 1, edge && down == right ? right : c);
    }
  }
  return out;
}

void paint(Picture& onto, const Picture& picture, int x, int y) {
  for (int j = 0; j < picture.height; ++j) {
    for (int i = 0; i < picture.width; ++i) {
      const Color top = picture.get(i, j);
      if (top.a == 0 || !onto.contains(x + i, y + j)) continue;
      const Color below = onto.get(x + i, y + j);
      // What lies below shows only through the part that the top leaves open. With alpha 128 on
      // both, a is 0.50 and b 0.25, so a third of the colour comes from below and the new alpha is
      // 192. Since a is above 0 here, the division is defined.
      const double a = top.a / 255.0, b = below.a / 255.0 * (1 - a);
      Color out = mix(top, below, b / (a + b));
      out.a = static_cast<std::uint8_t>((a + b) * 255 + 0.5);
      onto.set(x + i, y + j, out);
    }
  }
}

Rect visiblePart(const Picture& picture) {
  // The bounds start inside out, so left stays at or above right when no pixel is visible.
  int left = picture.width, top = picture.height, right = 0, bottom = 0;
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x)
      if (picture.get(x, y).a > 0) {
        left = std::min(left, x), top = std::min(top, y);
        right = std::max(right, x + 1), bottom = std::max(bottom, y + 1);
      }
  return left < right ? Rect{left, top, right - left, bottom - top} : Rect{};
}

double noiseAt(int x, int y, int seed) {
  std::uint32_t n = std::uint32_t(x) * 0x9E3779B1u ^ std::uint32_t(y) * 0x85EBCA77u ^ std::uint32_t(seed) * 0xC2B2AE3Du;
  n = (n ^ n >> 15) * 0x2C1B3C6Du;
  n = (n ^ n >> 12) * 0x297A2D39u;
  // Dividing by 2 to the power of 32 keeps the result below 1.
  return (n ^ n >> 15) / 4294967296.0;
}

double softNoise(double x, double y, int period, int cell, int seed) {
  const int cells = std::max(1, period / cell);
  const double fx = x / cell, fy = y / cell;
  const int ix = static_cast<int>(std::floor(fx)), iy = static_cast<int>(std::floor(fy));
  const auto smooth = [](double t) { return t * t * (3 - 2 * t); };
  const auto corner = [&](int i, int j) {
    // The second remainder brings negative cells back into range: with 4 cells, -1 becomes 3. The
    // pattern meets itself exactly after `period` only if `cell` divides it.
    return noiseAt(((ix + i) % cells + cells) % cells, ((iy + j) % cells + cells) % cells, seed);
  };
  const double u = smooth(fx - ix), v = smooth(fy - iy);
  return (corner(0, 0) * (1 - u) + corner(1, 0) * u) * (1 - v) + (corner(0, 1) * (1 - u) + corner(1, 1) * u) * v;
}

}  // namespace qn::art
