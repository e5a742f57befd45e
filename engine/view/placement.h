#pragma once

#include <array>
#include <cmath>
#include <numbers>

#include "engine/protocol/numbers.h"

namespace qn {

/// Where something that is fixed to a creature is drawn, by the direction in which that one looks: sprite pixels to the
/// right and down, and whether it lies over or under it.
class Placement {
 public:
  struct Place {
    int x = 0, y = 0;
    bool isOnTop = false;
  };
  explicit Placement(bool isOnTop = false) { setOnTop(isOnTop); }

  void setOffset(int x, int y) {
    for (Place& place : places_) place.x = x, place.y = y;
  }
  void setOnTop(bool on) {
    for (Place& place : places_) place.isOnTop = on;
  }
  void setOnTopByDirection(Direction direction, bool on) { places_[indexOf(direction)].isOnTop = on; }
  void setDirectionOffset(Direction direction, int x, int y, bool isOnTop) {
    places_[indexOf(direction)] = {x, y, isOnTop};
  }
  const Place& at(Direction direction) const { return places_[indexOf(direction)]; }

  /// North, east, south and west; who looks aslant shows a side.
  static std::size_t indexOf(Direction direction) {
    constexpr std::size_t kSides[] = {0, 1, 2, 3, 1, 1, 3, 3};
    const auto number = static_cast<std::size_t>(direction);
    return number < std::size(kSides) ? kSides[number] : 2;
  }

 private:
  std::array<Place, 4> places_;
};

/// A value that oscillates from `low` up by `height` and back in `speed` milliseconds.
struct Oscillation {
  double low = 0, height = 0;
  int speed = 0;  // 0: it stands still

  bool isMoving() const { return speed > 0; }
  double at(std::int64_t ms) const {
    return isMoving() ? low + height * std::abs(std::sin(std::numbers::pi * static_cast<double>(ms % speed) / speed))
                      : 0;
  }
};

}  // namespace qn
