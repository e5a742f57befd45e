/*
 * Computes pictures for grounds, borders, roofs, walls, rocks and flowers from a tile or a colour.
 * The functions keep no state; their variety comes from noise with given seeds. meadow and laid
 * spread one tile over four by four squares, and borders and rocks take their texture from meadow.
 * Where an array is returned, the index tells the piece, and callers number their things by it.
 */
#include "tools/practice/grounds.h"

#include <algorithm>
#include <cmath>

namespace qn::art {
namespace {

constexpr int kSize = 32;

Color meanOf(const Picture& tile) {
  double r = 0, g = 0, b = 0, count = 0;
  for (Color color : tile.pixels)
    if (color.a > 0) r += color.r, g += color.g, b += color.b, ++count;
  if (count == 0) return kClear;
  return {std::uint8_t(r / count), std::uint8_t(g / count), std::uint8_t(b / count), 255};
}

/// How far a border reaches into the square, along its side; the same at both ends, so that neighbours join.
double reach(int along, int seed) {
  // The sine is about 0 at both ends, so there each border is 5 pixels deep whatever the seed. In
  // the middle, noise from 0 to 1 gives roughly 2 to 9.
  const double middle = std::sin(along * 3.14159 / (kSize - 1));
  return 5 + middle * 7 * (softNoise(along, seed * 7.0, kSize, 4, seed) - 0.4);
}

/// Rounds the corner between two sides.
double rounding(int x, int y) {
  constexpr int kRadius = 18;
  return x < kRadius && y < kRadius ? std::hypot(kRadius - x, kRadius - y) - kRadius + 4 : -9;
}

}  // namespace

Picture meadow(const Picture& tile, int seed) {
  const int size = 4 * kSize;
  const Color mean = meanOf(tile);
  Picture out(size, size);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      // Every eighth of a square is taken from another place of the tile.
      const int patch = (y / 8) * 64 + x / 8;
      // Shifts are whole eighths, 0, 8, 16 or 24 pixels, and wrap within the tile: x = 40 with a
      // shift of 24 reads column 0.
      const int shiftX = int(noiseAt(patch, 0, seed) * 4) * 8, shiftY = int(noiseAt(patch, 1, seed) * 4) * 8;
      Color color = tile.get((x + shiftX) % kSize, (y + shiftY) % kSize);
      color.a = 255;
      color = mix(color, mean, 0.62);
      const double hills = softNoise(x, y, size, 32, seed) * 0.6 + softNoise(x, y, size, 16, seed + 1) * 0.4;
      out.set(x, y, lit(color, 0.90 + 0.20 * hills));
    }
  }
  return out;
}

// Unlike meadow this keeps the tile's drawing in place and varies just the light, which suits
// patterns that must stay whole.
Picture laid(const Picture& tile, int seed) {
  const int size = 4 * kSize;
  Picture out(size, size);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      const double worn = softNoise(x, y, size, 32, seed) * 0.5 + softNoise(x, y, size, 8, seed + 1) * 0.5;
      out.set(x, y, lit(tile.get(x % kSize, y % kSize), 0.90 + 0.18 * worn));
    }
  return out;
}

// The order is north, east, south, west, then small corners from north-east clockwise to
// north-west, then the large rounded ones in the same turn. With the ground's own seed the texture
// matches its meadow.
std::array<Picture, 12> borders(const Picture& tile, int seed) {
  const Picture texture = meadow(tile, seed);
  std::array<Picture, 12> out;
  for (int piece = 0; piece < 12; ++piece) {
    Picture& picture = out[piece] = Picture(kSize, kSize);
    for (int y = 0; y < kSize; ++y) {
      for (int x = 0; x < kSize; ++x) {
        const int fromEast = kSize - 1 - x, fromSouth = kSize - 1 - y;
        double depth = 0;  // pixels between here and the border's edge, positive inside
        switch (piece) {
          case 0:
            depth = reach(x, seed) - y;
            break;
          case 1:
            depth = reach(y, seed + 1) - fromEast;
            break;
          case 2:
            depth = reach(x, seed + 2) - fromSouth;
            break;
          case 3:
            depth = reach(y, seed + 3) - x;
            break;
          case 4:
            // The radius equals the depth of the sides at their ends, so a small corner meets
            // them.
            depth = 5 - std::hypot(fromEast, y);
            break;
          case 5:
            depth = 5 - std::hypot(fromEast, fromSouth);
            break;
          case 6:
            depth = 5 - std::hypot(x, fromSouth);
            break;
          case 7:
            depth = 5 - std::hypot(x, y);
            break;
          case 8:
            depth = rounding(fromEast, y);
            break;
          case 9:
            depth = rounding(fromEast, fromSouth);
            break;
          case 10:
            depth = rounding(x, fromSouth);
            break;
          case 11:
            depth = rounding(x, y);
            break;
        }
        const Color color = texture.get(x, y);
        // From the edge outwards come full colour, a dark rim and a fading shadow. With a reach of
        // 5, row 4 is the last in full colour, row 5 the rim, rows 6 and 7 the shadow, and row 8
        // stays clear.
        if (depth >= 1)
          picture.set(x, y, color);
        else if (depth >= 0)
          picture.set(x, y, lit(color, 0.72));
        else if (depth >= -2)
          picture.set(x, y, {30, 24, 30, std::uint8_t(depth >= -1 ? 90 : 40)});  // its shadow
      }
    }
  }
  return out;
}

std::array<Picture, 15> roof(Color base, bool thatched) {
  constexpr double kLight[5] = {0.66, 0.74, 1.0, 1.12, 1.04};
  std::array<Picture, 15> out;
  for (int piece = 0; piece < 15; ++piece) {
    // Rows run from the far edge over the ridge in row 2 to the eaves in row 4; columns are left
    // edge, middle and right edge. Piece 14 is the lower right corner and overhangs both ways.
    const int row = piece / 3, column = piece % 3;
    const int right = kSize + (column == 2 ? kEaves : 0), bottom = kSize + (row == 4 ? kEaves : 0);
    Picture& picture = out[piece] = Picture(column == 2 ? 2 * kSize : kSize, row == 4 ? 2 * kSize : kSize);
    for (int y = 0; y < bottom; ++y) {
      for (int x = 0; x < right; ++x) {
        double light = kLight[row];
        if (row == 2) light = y < 14 ? kLight[1] : kLight[3];
        if (thatched) {
          light *= 0.86 + 0.28 * noiseAt(x, y / 5, 5) - (y % 8 == 7 ? 0.10 : 0);
        } else {
          // Odd courses are shifted by half a shingle. The one cut at x = 28 gets number 4, which
          // % 4 turns into 0, the number of its other half at the left of the next piece, so both
          // have one shade.
          const int course = y / 8, within = y % 8, shingle = (x + (course % 2) * 4) / 8,
                    side = (x + (course % 2) * 4) % 8;
          light *= 0.93 + 0.14 * noiseAt(shingle % 4, course, 9);
          if (within == 7)
            light *= 0.66;
          else if (side == 7)
            light *= 0.78;
          else if (within == 0)
            light *= 1.10;
        }
        // The ridge replaces the light worked out so far, while the edges below still darken or
        // brighten it.
        if (row == 2 && y >= 13 && y <= 16) light = y == 13 ? 0.60 : y == 16 ? 0.75 : 1.30;
        if (column == 0 && x < 3) light *= x == 0 ? 0.45 : 1.18;
        if (column == 2 && x >= right - 3) light *= x == right - 1 ? 0.40 : 0.80;
        if (row == 4 && y >= bottom - 3) light *= y == bottom - 1 ? 0.38 : 0.74;
        if (row == 0 && y < 2) light *= 0.55;
        picture.set(picture.width - right + x, picture.height - bottom + y, lit(base, light));
      }
    }
  }
  return out;
}

// Gives a wall a top of some depth: clear pixels between the square's north or west side and the
// wall's outline are filled. Reading from wall and writing to out keeps filled pixels from
// counting as wall in later tests.
Picture thickened(const Picture& wall, bool toEast, bool toSouth) {
  Picture out = wall;
  for (int y = 0; y < (toSouth ? kSize : kWallWidth); ++y) {
    for (int x = 0; x < (toEast ? kSize : kWallWidth); ++x) {
      if (wall.get(x, y).a > 0) continue;
      int toRight = x, toBottom = y;
      while (toRight < wall.width && wall.get(toRight, y).a == 0) ++toRight;
      while (toBottom < wall.height && wall.get(x, toBottom).a == 0) ++toBottom;
      bool isBehind = false;  // seen from the north-west, something stands before it
      for (int i = 0; i < x; ++i) isBehind |= wall.get(i, y).a > 0;
      for (int i = 0; i < y; ++i) isBehind |= wall.get(x, i).a > 0;
      if (isBehind || (toRight == wall.width && toBottom == wall.height)) continue;
      // Past the outline, the top's own colour.
      const Color top = toRight < wall.width ? wall.get(toRight + 2, y) : wall.get(x, toBottom + 2);
      // The colour comes from two pixels past the first painted one, at column 8 for an outline at
      // 6. If that is clear, nothing is filled.
      if (top.a > 0) out.set(x, y, lit(top, x == 0 || y == 0 ? 0.45 : 0.92));
    }
  }
  return out;
}

// The index adds up the neighbours that are rock too: 1 north, 2 east, 4 south, 8 west. Edges
// repeat in each of the 4 by 4 squares, while texture and height run on across them.
std::array<Picture, 16> rocks(const Picture& tile) {
  const Picture texture = meadow(tile, 41);
  const Color mean = meanOf(tile);
  std::array<Picture, 16> out;
  for (int near = 0; near < 16; ++near) {
    Picture& picture = out[near] = Picture(texture.width, texture.height);
    const bool north = near & 1, east = near & 2, south = near & 4, west = near & 8;
    for (int j = 0; j < texture.height; ++j) {
      for (int i = 0; i < texture.width; ++i) {
        const int x = i % kSize, y = j % kSize;
        const double rough = 3 * noiseAt(x / 3, y / 3, 3);
        // Where no rock follows, the top ends and the cliff begins.
        const double toNorth = north ? 99 : y - rough, toWest = west ? 99 : x - rough;
        const double toEast = east ? 99 : kSize - 1 - x - rough, toSouth = south ? 99 : kSize - 1 - y - rough;
        if (std::min({toNorth, toWest, toEast, toSouth}) < 0) continue;
        // Cuts the corners off. A side with a neighbour counts 99, so this happens just where two
        // open sides meet.
        if ((toNorth + toWest < 6) || (toNorth + toEast < 6) || (toSouth + toWest < 6) || (toSouth + toEast < 6))
          continue;
        const auto height = [&](int a, int b) {
          return softNoise(a, b, texture.width, 16, 2) + 0.5 * softNoise(a, b, texture.width, 8, 3) +
                 0.2 * softNoise(a, b, texture.width, 4, 4);
        };
        // The difference to the pixel up and left brightens slopes that face north-west. The cases
        // below replace this light near open sides: the southern cliff, 13 pixels high and darker
        // towards its foot, goes before the eastern one.
        double light = 0.62 + 0.22 * height(i, j) + 3.2 * (height(i, j) - height(i - 1, j - 1));
        if (toSouth < 13)
          light = 0.50 + 0.02 * toSouth + (x % 7 == 0 ? -0.08 : 0);
        else if (toEast < 7)
          light = 0.58;
        else if (toSouth < 15 || toNorth < 2 || toWest < 2)
          light = 1.12;
        picture.set(i, j, lit(mix(texture.get(i, j), mean, 0.7), light));
      }
    }
  }
  return out;
}

Picture flowers(std::optional<Color> blossom, int seed) {
  constexpr Color kStem{74, 104, 48, 255};
  Picture out(kSize, kSize);
  // Plants are drawn from top to bottom, so nearer ones cover those behind. Without a blossom just
  // stems and leaves remain.
  for (int plant = 0; plant < 11; ++plant) {
    const int x = 4 + int(noiseAt(plant, 0, seed) * 24), y = 8 + plant * 2,
              height = 3 + int(noiseAt(plant, 1, seed) * 4);
    const int lean = int(noiseAt(plant, 2, seed) * 3) - 1;
    for (int i = 0; i < height; ++i) {
      out.set(x + (i > height / 2 ? lean : 0), y - i, lit(kStem, 0.75 + 0.10 * i));
      if (i < 2) out.set(x + 1 - 2 * (plant % 2), y - i, lit(kStem, 0.95));
    }
    if (!blossom) continue;
    const int top = y - height, middle = x + lean;
    // Four by four pixels without the corners, which the three tests cut off, darker at the lower
    // right.
    for (int dx = -1; dx <= 2; ++dx)
      for (int dy = -1; dy <= 2; ++dy)
        if (dx + dy > -2 && dx + dy < 4 && std::abs(dx - dy) < 3)
          out.set(middle + dx, top + dy, lit(*blossom, dx + dy > 1 ? 0.74 : 1.08));
    out.set(middle, top, lit(*blossom, 1.3));
  }
  return out;
}

}  // namespace qn::art
