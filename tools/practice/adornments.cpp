/*
 * Draws wings and a ring of light for one moment of an animation, by stamping round dots along
 * lines. Every movement repeats after a full turn, so the last frame leads back to the first.
 * rightWing() draws one side, and wingsPicture() mirrors it for the other.
 */
#include "tools/practice/adornments.h"

#include <cmath>
#include <numbers>

namespace qn::art {
namespace {

constexpr int kSide = 64;
constexpr double kRound = 2 * std::numbers::pi;
enum { North, East, South, West };

// Pixels count by their centres: radius 1.5 at 10,10 colours just the four pixels 9 and 10 each
// way.
void dot(Picture& picture, double x, double y, double radius, Color color) {
  for (int row = int(y - radius); row <= int(y + radius); ++row)
    for (int column = int(x - radius); column <= int(x + radius); ++column)
      if (std::hypot(column + 0.5 - x, row + 0.5 - y) <= radius) picture.set(column, row, color);
}

/// Feathers that hang from an arm, which rises from the shoulder to the right.
Picture rightWing(double turn) {
  constexpr int kFeathers = 6;
  const double lift = 0.75 + 0.22 * std::sin(turn * kRound);
  Picture wing(kSide, kSide);
  // The outermost feather comes first, so that the inner ones lie over it.
  for (int feather = kFeathers - 1; feather >= 0; --feather) {
    // With lift at 0.75, hang goes from 1.45 at the shoulder, almost straight down, to 0.3 at the
    // tip, almost level.
    const double out = double(feather) / (kFeathers - 1), hang = 1.45 - 1.15 * out - (lift - 0.75);
    const double x = 34 + 12 * out * std::cos(lift), y = 28 - 12 * out * std::sin(lift), length = 8 + 3 * out;
    for (const bool isEdge : {true, false})
      for (double along = 0; along <= length; along += 0.5)
        dot(wing, x + along * std::cos(hang), y + along * std::sin(hang), (isEdge ? 2.6 : 1.7) - along / length,
            isEdge ? Color{104, 112, 140} : mix({255, 255, 255}, {196, 208, 232}, along / length));
  }
  for (double along = 0; along <= 12; along += 0.5)
    dot(wing, 34 + along * std::cos(lift), 28 - along * std::sin(lift), 1.7, {255, 252, 240});
  return wing;
}

}  // namespace

Picture wingsPicture(int direction, double turn) {
  const Picture right = rightWing(turn);
  // East gets only the mirrored wing, West only the right one, and the other directions get both.
  Picture wings = direction == East ? Picture(kSide, kSide) : right;
  if (direction != West) paint(wings, mirrored(right), 0, 0);
  return wings;
}

Picture auraPicture(int, double turn) {
  constexpr int kSparks = 5, kFeet = 44;
  Picture aura(kSide, kSide);
  const auto around = [&](double angle, double rise, double radius, Color color) {
    dot(aura, kSide / 2 + 16 * std::cos(angle), kFeet + 6.5 * std::sin(angle) - rise, radius, color);
  };
  for (double angle = 0; angle < kRound; angle += 0.02) around(angle, 0, 1.5, {190, 124, 30});
  // The ring has three bright places. A full turn moves each by a third of the ring, to where the
  // next one stood.
  for (double angle = 0; angle < kRound; angle += 0.02)
    around(angle, 0, 0.8, mix({240, 186, 70}, {255, 248, 200}, 0.5 + 0.5 * std::sin(3 * angle - turn * kRound)));
  for (int spark = 0; spark < kSparks; ++spark) {
    // At turn 0 the ages are 0, 0.4, 0.8, 0.2 and 0.6, so the sparks do not rise in step.
    const double age = std::fmod(turn + 0.4 * spark, 1);
    around(kRound * spark / kSparks, 3 + 16 * age, 1.5 - 0.8 * age, {255, 232, 150});
  }
  return aura;
}

}  // namespace qn::art
