#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/convert.h"

namespace qn {

// Pixels, x to the right, y down. Each also reads from a text ("10 20"); what the text lacks is 0.

struct Point {
  int x = 0, y = 0;
  static Point parse(std::string_view text);
  std::string text() const;
  friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
  friend bool operator==(const Point&, const Point&) = default;
};

/// The longer of the ways across and down.
int distance(Point a, Point b);

struct Size {
  int width = 0, height = 0;
  static Size parse(std::string_view text);
  std::string text() const;
  bool isEmpty() const { return width <= 0 || height <= 0; }
  friend bool operator==(const Size&, const Size&) = default;
};

struct Rect {
  int x = 0, y = 0, width = 0, height = 0;
  static Rect parse(std::string_view text);
  std::string text() const;
  Point position() const { return {x, y}; }
  Size size() const { return {width, height}; }
  int right() const { return x + width; }    // the first pixel beyond
  int bottom() const { return y + height; }  // the first pixel beyond
  Point center() const { return {x + width / 2, y + height / 2}; }
  bool isEmpty() const { return width <= 0 || height <= 0; }
  bool contains(Point p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < bottom(); }
  bool intersects(const Rect& other) const { return !intersection(other).isEmpty(); }
  Rect intersection(const Rect& other) const;
  /// The smallest rectangle around both; an empty one adds nothing.
  Rect united(const Rect& other) const;
  Rect moved(Point by) const { return {x + by.x, y + by.y, width, height}; }
  friend bool operator==(const Rect&, const Rect&) = default;
};

/// Insets from the four sides.
struct Borders {
  int top = 0, right = 0, bottom = 0, left = 0;
  bool isEmpty() const { return !top && !right && !bottom && !left; }
  friend bool operator==(const Borders&, const Borders&) = default;
};

struct Color {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  /// "#rrggbb", "#rrggbbaa", "alpha" (transparent) or a name such as "red"; white for anything else.
  static Color parse(std::string_view text);
  /// Tells an unknown colour from white.
  static bool isColor(std::string_view text);
  std::string text() const;
  Color withAlpha(double share) const { return {r, g, b, static_cast<std::uint8_t>(a * share + 0.5)}; }
  friend bool operator==(const Color&, const Color&) = default;
};

DESCRIBE(Point, x, y)
DESCRIBE(Size, width, height)
DESCRIBE(Rect, x, y, width, height)
DESCRIBE(Borders, top, right, bottom, left)
DESCRIBE(Color, r, g, b, a)

}  // namespace qn
