#pragma once

#include "engine/game/tile.h"

namespace qn {

/// What stands over a square of the map until it is taken away: a text, and a time that runs down. It goes with the
/// square when that is forgotten.
class SquareMarks : public Object {
 public:
  std::string text;
  std::int64_t end = 0;  // of the countdown, by the clock; 0: none

  /// None where nothing was set.
  static const SquareMarks* find(const Tile& tile);
  static void setText(Tile& tile, std::string text);
  static void setCountdown(Tile& tile, int ms);  // 0 removes it
  static int countdown(const Tile& tile);        // milliseconds left

  /// Every square that has some.
  static std::vector<Tile*> marked();

  /// An item on the map is drawn in this colour; none for its own.
  static void markItem(Item& item, std::optional<Color> color);
  static std::optional<Color> markOf(const Item& item);

  /// Takes away all texts, countdowns and colours.
  static void clear();

  /// Gives squares and items the operations by which scripts mark them.
  static void publish();
};

}  // namespace qn
