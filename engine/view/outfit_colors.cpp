/*
 * Works out the outfit palette from seven rows of tones on the first lookup and answers later ones
 * from the finished table. Numbers run along a row first: 20 is row 1, column 1.
 */
#include "engine/view/outfit_colors.h"

#include <array>
#include <cmath>

namespace qn {
namespace {

constexpr int kColumns = 19;

struct Row {
  double gray, saturation, brightness;
};
constexpr Row kRows[] = {{1.00, 0.28, 1.00}, {0.86, 0.50, 0.95}, {0.72, 0.78, 0.95}, {0.58, 0.62, 0.76},
                         {0.44, 0.85, 0.68}, {0.30, 0.55, 0.50}, {0.14, 0.75, 0.34}};

Color mixed(const Row& row, int column) {
  const auto byte = [](double share) { return static_cast<std::uint8_t>(std::lround(share * 255)); };
  if (column == 0) return {byte(row.gray), byte(row.gray), byte(row.gray)};
  // The 18 columns after the gray stand a third apart on a circle of 6. In row 1, column 1 has hue
  // 0 and gives 242, 121, 121.
  const double hue = (column - 1) * 6.0 / (kColumns - 1);  // red 0, green 2, blue 4
  const auto part = [&](double peak) {
    const double away = std::abs(std::remainder(hue - peak, 6.0));
    return byte(row.brightness * (1 - row.saturation * std::clamp(away - 1, 0.0, 1.0)));
  };
  return {part(0), part(2), part(4)};
}

}  // namespace

Color outfitColor(int number) {
  static const auto colors = [] {
    std::array<Color, kOutfitColors> colors;
    for (int i = 0; i < kOutfitColors; ++i) colors[i] = mixed(kRows[i / kColumns], i % kColumns);
    return colors;
  }();
  return number >= 0 && number < kOutfitColors ? colors[number] : Color{0, 0, 0};
}

}  // namespace qn
