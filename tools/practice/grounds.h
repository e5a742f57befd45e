#pragma once

#include <array>
#include <optional>

#include "tools/practice/picture.h"

// What the package's tiles lack to cover a country: large grounds, their borders, roofs and rocks.

namespace qn::art {

/// Four by four squares of one ground, without a seam and without a repeat that the eye finds.
Picture meadow(const Picture& tile, int seed);

/// The same for a floor whose pattern must stay: only its light changes a little from square to square.
Picture laid(const Picture& tile, int seed);

/// How a ground grows over a neighbour: from its north, east, south, west, then from the corners north-east,
/// south-east, south-west and north-west alone, then where two sides meet in each of these corners.
std::array<Picture, 12> borders(const Picture& tile, int seed);

/// By so many pixels a roof reaches over its southern and eastern walls.
inline constexpr int kEaves = 8;

/// Rows: northern eave, northern slope, ridge, southern slope, southern eave; each west, middle, east.
std::array<Picture, 15> roof(Color color, bool thatched);

/// So far a wall's top reaches from the northern and western edge of its square.
inline constexpr int kWallWidth = 11;

/// A wall whose top reaches to the northern and western edge of its square, so that nothing shows through there.
/// Whether it goes on to the east and the south decides how far.
Picture thickened(const Picture& wall, bool toEast, bool toSouth);

/// By the neighbours that are rock too (1 north, 2 east, 4 south, 8 west); each four by four squares large.
std::array<Picture, 16> rocks(const Picture& tile);

/// A patch of flowers, or of high grass when they have no colour.
Picture flowers(std::optional<Color> blossom, int seed);

}  // namespace qn::art
