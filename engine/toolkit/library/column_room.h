#pragma once

#include <vector>

namespace qn {

/// A window that stands in a column, or is to stand there as soon as there is room.
struct ColumnWindow {
  /// How firmly it keeps its place. Of two with the same claim, the lower one gives way first.
  enum class Claim {
    Unasked,   // a message has opened it: it takes only room that nobody needs
    NotSaved,  // bags and others that keep no settings
    Saved,
    Essential  // it stays, such as a trade that waits for an answer
  };

  int wanted = 0, lowest = 1;  // its own height, and how low it may be made
  Claim claim = Claim::Saved;
  /// The higher, the later the player has opened it; 0: it was there from the beginning. The latest stays too, and of
  /// those that were there from the beginning the lowest that is no guest.
  int opened = 0;
  bool isGuest = false;  // it belongs to another column
  /// The same for the last time since then that the player has changed its height. One that was opened late is made
  /// lower first, one that was given its height late is made lower last. Bags are made lower after the others.
  int resized = 0;
};

/// The heights of a column's windows, in their order; 0 for those that give way until there is room again. No more of
/// them do than have to: first all are made lower.
std::vector<int> heightsInColumn(int room, const std::vector<ColumnWindow>& windows);

}  // namespace qn
