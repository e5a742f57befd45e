/*
 * Computes the light over the map as a grid of coloured quads. ambientLight gives the base colour
 * for a floor and time; build turns it into darkness at each grid point, lets every lamp in reach
 * reduce that, and appends the quads with the remaining light as their corner colours.
 */
#include "engine/view/light_mesh.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/view/visible_floors.h"

namespace qn {
namespace {

constexpr int kCell = kSpriteSize / 2;
constexpr Color kCaves{84, 80, 104};

// The table below must be sorted by minute, start at 0 and end at 24 * 60, so that each minute of
// a day lies between two entries.
struct Hour {
  int minute;
  Color light;
};
/// Cold nights, golden evenings.
constexpr Hour kDay[] = {{0, {62, 72, 118}},
                         {4 * 60 + 30, {62, 72, 118}},
                         {6 * 60, {186, 158, 168}},
                         {7 * 60 + 30, {255, 246, 232}},
                         {9 * 60, {255, 255, 255}},
                         {16 * 60, {255, 255, 255}},
                         {17 * 60 + 30, {255, 240, 214}},
                         {19 * 60, {240, 186, 142}},
                         {20 * 60 + 30, {126, 110, 148}},
                         {22 * 60, {62, 72, 118}},
                         {24 * 60, {62, 72, 118}}};

Color daylight(int minutes) {
  // Stopping one minute short of the last entry guarantees a later one to blend towards. Minute
  // 315 is halfway between 270 and 360, which gives red 62 + 124 / 2 = 124, green 115 and blue
  // 143.
  minutes = std::clamp(minutes, 0, 24 * 60 - 1);
  const Hour* next = std::ranges::upper_bound(kDay, minutes, {}, &Hour::minute);
  const Hour& from = *std::prev(next);
  const double share = static_cast<double>(minutes - from.minute) / (next->minute - from.minute);
  const auto between = [&](std::uint8_t a, std::uint8_t b) {
    return static_cast<std::uint8_t>(std::lround(a + (b - a) * share));
  };
  return {between(from.light.r, next->light.r), between(from.light.g, next->light.g),
          between(from.light.b, next->light.b)};
}

}  // namespace

Color ambientLight(int z, int minutes, double least) {
  const Color light = z > kGroundFloor ? kCaves : daylight(minutes);
  // The least share lifts each channel by itself: 0.4 is 102, so the night's {62, 72, 118} becomes
  // {102, 102, 118}.
  const auto floor = static_cast<std::uint8_t>(std::clamp(least, 0.0, 1.0) * 255);
  return {std::max(light.r, floor), std::max(light.g, floor), std::max(light.b, floor)};
}

void LightMesh::build(Quads& out, Size picture, double originX, double originY, Color ambient,
                      std::span<const SeenLight> lights) {
  // The first point lies at the picture's corner or beyond it.
  const auto first = [](double origin) {
    // fmod keeps the sign, so a positive rest is moved back by one cell: 5 becomes 5 - kCell,
    // while -5 stays. The result is above -kCell and at most 0.
    return static_cast<float>(std::fmod(origin, kCell) - (std::fmod(origin, kCell) > 0 ? kCell : 0));
  };
  const float left = first(originX), top = first(originY);
  // Three more than the whole cells: one for the part cell lost in the division, one for the start
  // left of the picture, and one because points outnumber cells by one.
  const int columns = picture.width / kCell + 3, rows = picture.height / kCell + 3;

  // Every point is reset, so nothing remains of the build before.
  dark_.assign(static_cast<std::size_t>(columns) * rows,
               {1 - ambient.r / 255.f, 1 - ambient.g / 255.f, 1 - ambient.b / 255.f});
  for (const SeenLight& light : lights) {
    const auto from = [&](float center, float origin) {
      // Only points within the square around the lamp are visited, cut to the grid, so a lamp
      // beyond the edge still lights what it reaches.
      return std::max(0, static_cast<int>(std::ceil((center - light.radius - origin) / kCell)));
    };
    const auto to = [&](float center, float origin, int count) {
      return std::min(count, static_cast<int>((center + light.radius - origin) / kCell) + 1);
    };
    const float r = light.color.r / 255.f, g = light.color.g / 255.f, b = light.color.b / 255.f;
    const float shrink = 1 / (light.radius * light.radius);
    for (int row = from(light.y, top); row < to(light.y, top, rows); ++row) {
      const float dy = top + static_cast<float>(row * kCell) - light.y;
      Dark* point = &dark_[static_cast<std::size_t>(row) * columns];
      for (int column = from(light.x, left); column < to(light.x, left, columns); ++column) {
        const float dx = left + static_cast<float>(column * kCell) - light.x;
        // Points in the square's corners lie outside the radius, hence the limit at 0. At the
        // centre a white lamp leaves 6% of the darkness. At half the radius, near is 0.75 and glow
        // 0.53, which leaves 47%; two such lamps leave 22%.
        const float near = std::max(0.f, 1 - (dx * dx + dy * dy) * shrink), glow = near * near * 0.94f;
        point[column].r *= 1 - glow * r;
        point[column].g *= 1 - glow * g;
        point[column].b *= 1 - glow * b;
      }
    }
  }

  out.reserve(out.size() + static_cast<std::size_t>(columns) * rows * 4);
  // Four corners per cell, in order around it. Neighbouring cells repeat the points they share
  // with the same colour, so no seam shows.
  for (int row = 0; row + 1 < rows; ++row)
    for (int column = 0; column + 1 < columns; ++column)
      for (const auto& [dx, dy] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
        const Dark& dark = dark_[static_cast<std::size_t>(row + dy) * columns + column + dx];
        Vertex vertex{};
        vertex.x = left + static_cast<float>((column + dx) * kCell);
        vertex.y = top + static_cast<float>((row + dy) * kCell);
        vertex.flags = Vertex::Plain;
        // Adding 0.5 before the cut rounds to the nearest value.
        const auto lit = [](float dark) { return static_cast<std::uint8_t>((1 - dark) * 255 + 0.5f); };
        vertex.color = {lit(dark.r), lit(dark.g), lit(dark.b)};
        out.push_back(vertex);
      }
}

}  // namespace qn
