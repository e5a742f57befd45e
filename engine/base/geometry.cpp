/*
 * Reads points, sizes, rectangles and colours from text, writes them back, and combines
 * rectangles. Bad text still gives a value: numbersOf fills in 0 for a number it can't read, and
 * Color::parse falls back to white where parsed finds no colour. Color::isColor uses the same
 * parsed, so the two agree on what counts as a colour.
 */
#include "engine/base/geometry.h"

#include <algorithm>
#include <array>
#include <optional>
#include <unordered_map>

#include "engine/base/text.h"

namespace qn {

namespace {

// Words beyond the first N are ignored. The clamp keeps the cast within int, and also the sum of a
// position and a length read from text: 1'000'000'000 twice is still below the largest int.
template <std::size_t N>
std::array<int, N> numbersOf(std::string_view text) {
  std::array<int, N> numbers{};
  std::size_t i = 0;
  for (std::string_view word : words(text)) {
    if (i == N) break;
    numbers[i++] = static_cast<int>(
        std::clamp<std::int64_t>(roundToWhole(toNumber(word).value_or(0)), -1'000'000'000, 1'000'000'000));
  }
  return numbers;
}

std::optional<Color> parsed(std::string_view text) {
  static const std::unordered_map<std::string_view, Color> names = {
      {"alpha", {0, 0, 0, 0}},        {"white", {255, 255, 255}},
      {"black", {0, 0, 0}},           {"red", {255, 0, 0}},
      {"green", {0, 200, 0}},         {"blue", {0, 0, 255}},
      {"yellow", {255, 255, 0}},      {"orange", {255, 165, 0}},
      {"grey", {160, 160, 160}},      {"gray", {160, 160, 160}},
      {"lightblue", {173, 216, 230}}, {"purple", {160, 32, 240}},
      {"darkorange", {255, 140, 0}},  {"darkred", {139, 0, 0}},
      {"teal", {0, 128, 128}},        {"navy", {0, 0, 128}},
      {"maroon", {128, 0, 0}},        {"darkgreen", {0, 100, 0}},
      {"pink", {255, 160, 200}},
      {"brown", {165, 42, 42}},       {"darkslategray", {47, 79, 79}},
      {"crimson", {220, 20, 60}},     {"darkviolet", {148, 0, 211}},
      {"firebrick", {178, 34, 34}},   {"midnightblue", {25, 25, 112}},
      {"sienna", {160, 82, 45}},      {"darkolivegreen", {85, 107, 47}},
      {"indigo", {75, 0, 130}},       {"darkslateblue", {72, 61, 139}},
  };
  text = trim(text);
  if (!text.starts_with('#')) {
    // The keys are in lower case, so the text is lowered to match in any case.
    auto found = names.find(toLower(text));
    return found == names.end() ? std::nullopt : std::optional(found->second);
  }
  text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return std::nullopt;
  // Alpha starts at 255, so six digits give an opaque colour.
  std::array<std::uint8_t, 4> bytes{0, 0, 0, 255};
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    const int digit = c >= '0' && c <= '9'   ? c - '0'
                      : c >= 'a' && c <= 'f' ? c - 'a' + 10
                      : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                             : -1;
    if (digit < 0) return std::nullopt;
    auto& byte = bytes[i / 2];
    // An even position sets the high half and an odd one adds the low half: "1f" gives 1 << 4 =
    // 16, then 16 | 15 = 31.
    byte = static_cast<std::uint8_t>(i % 2 ? byte | digit : digit << 4);
  }
  return Color{bytes[0], bytes[1], bytes[2], bytes[3]};
}

}  // namespace

Point Point::parse(std::string_view text) {
  auto [x, y] = numbersOf<2>(text);
  return {x, y};
}
// From (1, 2) to (4, -3) it is max(3, 5) = 5.
int distance(Point a, Point b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

std::string Point::text() const { return std::to_string(x) + " " + std::to_string(y); }

Size Size::parse(std::string_view text) {
  auto [width, height] = numbersOf<2>(text);
  return {width, height};
}
std::string Size::text() const { return std::to_string(width) + " " + std::to_string(height); }

Rect Rect::parse(std::string_view text) {
  auto [x, y, width, height] = numbersOf<4>(text);
  return {x, y, width, height};
}
std::string Rect::text() const { return position().text() + " " + size().text(); }

// Rectangles that lie apart give a length of 0, not a negative one: x 0 with width 10 and x 15
// with width 5 give min(10, 20) - 15 = -5, raised to 0.
Rect Rect::intersection(const Rect& other) const {
  const int left = std::max(x, other.x), top = std::max(y, other.y);
  return {left, top, std::max(std::min(right(), other.right()) - left, 0),
          std::max(std::min(bottom(), other.bottom()) - top, 0)};
}

Rect Rect::united(const Rect& other) const {
  // Without these checks the position of an empty rectangle would stretch the result. When both
  // are empty, the other one is returned.
  if (isEmpty()) return other;
  if (other.isEmpty()) return *this;
  const int left = std::min(x, other.x), top = std::min(y, other.y);
  return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
}

Color Color::parse(std::string_view text) { return parsed(text).value_or(Color()); }
bool Color::isColor(std::string_view text) { return parsed(text).has_value(); }

std::string Color::text() const {
  const char bytes[] = {static_cast<char>(r), static_cast<char>(g), static_cast<char>(b), static_cast<char>(a)};
  // The length is given because a channel of 0 would end a plain C string.
  return "#" + hexText({bytes, sizeof bytes});
}

}  // namespace qn
