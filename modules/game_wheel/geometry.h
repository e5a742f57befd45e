#pragma once

#include "engine/base/geometry.h"
#include "rules/wheel.h"

// Where the slices lie, in pixels from the wheel's centre. Angles are degrees, clockwise from the right.

namespace qn::game_wheel {

struct Ring {
  int radius, sectors;
};
/// pictures.py reads this line.
inline constexpr Ring kRingShapes[wheel::kRings] = {{53, 4}, {106, 8}, {160, 12}, {215, 8}, {261, 4}};
inline constexpr int kWheelRadius = kRingShapes[wheel::kRings - 1].radius;

/// Its outer bound and both angles belong to it.
struct Sector {
  int inner, outer;
  double from, to;

  Point middle() const;
};
Sector sectorOf(int slice);

/// 0 where there is none.
int sliceAt(Point fromCentre);

/// A slice fills outwards, in steps of ten points; the first point takes the first step.
int fillSteps(int slice);
int fillStep(int slice, int points);

}  // namespace qn::game_wheel
