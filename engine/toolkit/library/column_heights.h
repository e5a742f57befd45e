#pragma once

#include <vector>

namespace qn {

/// How a window wants to stand in its column.
struct ColumnWish {
  /// Who gives way first when not all have room, even as low as they may be.
  enum class Claim {
    SpareRoom,  // the bot or a message has opened it: it takes what the others leave, even at their full heights
    Bag,
    Window,
    Latest,  // what was opened, unfolded or moved here last
    Stays    // a trade, the game's own panels
  };

  int wanted = 0, lowest = 1;  // its own height, and how low it may be
  Claim claim = Claim::Window;
};

/// The heights of a column's windows, from the top; 0 hides one. In a full column they become as low as they may, from
/// the bottom up; then bags are hidden, then others, again from the bottom up, and no more than have to be.
std::vector<int> columnHeights(int room, const std::vector<ColumnWish>& windows);

}  // namespace qn
