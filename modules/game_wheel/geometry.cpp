/*
 * Converts between slice ids, sectors of rings and pixels, and counts the steps in which a slice
 * fills. sectorOf derives a slice's bounds from its ring and its place there; sliceAt goes the
 * other way by testing the sectors of one quadrant.
 */
#include "modules/game_wheel/geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace qn::game_wheel {

using namespace qn::wheel;

namespace {

constexpr int kPointsPerStep = 10;

/// Each slice's place in its ring, row by row as the ids count.
constexpr int kSectorOf[kSlices] = {2, 5, 8, 9, 6,  3,   //
                                    4, 7, 5, 6, 10, 7,   //
                                    6, 4, 2, 3, 7,  11,  //
                                    5, 3, 1, 0, 0,  0,   //
                                    3, 4, 2, 1, 1,  0,   //
                                    1, 2, 3, 2, 1,  0};

/// By domain. A point on the border of two slices belongs to the earlier one.
constexpr int kHitOrder[kDomains][9] = {{1, 2, 7, 3, 8, 13, 9, 14, 15},
                                        {6, 5, 12, 4, 11, 18, 10, 17, 16},
                                        {31, 25, 32, 33, 26, 19, 27, 20, 21},
                                        {36, 35, 30, 34, 29, 24, 28, 23, 22}};

}  // namespace

// A slice at place 11 of the twelve in the third ring spans 330 to 360 degrees, between the radii
// 106 and 160.
Sector sectorOf(int id) {
  const int ring = slice(id).ring - 1;
  const double span = 360.0 / kRingShapes[ring].sectors;
  const int place = kSectorOf[id - 1];
  return {ring == 0 ? 0 : kRingShapes[ring - 1].radius, kRingShapes[ring].radius, place * span, (place + 1) * span};
}

Point Sector::middle() const {
  const double angle = (from + to) / 2 * std::numbers::pi / 180;
  // In the innermost ring the point lies a little beyond half the radius, at 53 * 0.56 = 29.68
  // instead of 26.5.
  const double radius = inner == 0 ? outer * 0.56 : (inner + outer) / 2.0;
  return {static_cast<int>(std::lround(std::cos(angle) * radius)),
          static_cast<int>(std::lround(std::sin(angle) * radius))};
}

int sliceAt(Point at) {
  const double distance = std::hypot(at.x, at.y);
  const double turn = std::atan2(at.y, at.x) / std::numbers::pi * 180;
  // atan2 gives -180 to 180 degrees, but sectors count from 0 to 360: straight up is -90 and
  // becomes 270.
  const double angle = turn < 0 ? turn + 360 : turn;
  for (int id : kHitOrder[(at.x > 0 ? 1 : 0) + (at.y > 0 ? 2 : 0)]) {
    const Sector sector = sectorOf(id);
    // The inner bound is excluded, so the exact centre hits no slice.
    if (distance > sector.inner && distance <= sector.outer && angle >= sector.from && angle <= sector.to) return id;
  }
  return 0;
}

// Rounds up: 75 points take 8 steps.
int fillSteps(int id) { return (slice(id).maxPoints() + kPointsPerStep - 1) / kPointsPerStep; }

// Of 50 points, 1 gives step 1 and 10 already step 2; at 50 the sum would be 6 and is capped at 5.
int fillStep(int id, int points) { return points <= 0 ? 0 : std::min(points / kPointsPerStep + 1, fillSteps(id)); }

}  // namespace qn::game_wheel
