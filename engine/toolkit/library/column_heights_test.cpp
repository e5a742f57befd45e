/*
 * Checks columnHeights in two ways: a table of small columns with their exact heights, and random
 * columns for which only general rules are tested, namely that the sum fits the room and that
 * nothing is hidden that would still have fitted.
 */
#include "engine/toolkit/library/column_heights.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>

namespace qn {
namespace {

using enum ColumnWish::Claim;

TEST(ColumnHeights, GiveWayFromTheBottomUp) {
  // A window that does not fit is passed over and the search goes on: with room 120, 80 is taken,
  // 60 would make 140 and is hidden, and 30 makes 110 and stays. With no room at all, the window
  // that stays is still 1 high.
  const struct {
    const char* what;
    int room;
    std::vector<ColumnWish> windows;
    std::vector<int> heights;
  } cases[] = {
      {"all have room", 300, {{100, 50}, {200, 50}}, {100, 200}},
      {"the lower one becomes low first", 250, {{100, 50}, {100, 50}, {100, 50}}, {100, 100, 50}},
      {"then the next", 170, {{100, 50}, {100, 50}, {100, 50}}, {70, 50, 50}},
      {"a bag is hidden first", 120, {{100, 50, Bag}, {100, 50}, {100, 50}}, {0, 70, 50}},
      {"the lowest bag first", 120, {{100, 50, Bag}, {100, 50, Bag}, {100, 50}}, {70, 0, 50}},
      {"then the lowest window", 120, {{100, 50}, {100, 50}, {100, 50}}, {70, 50, 0}},
      {"the latest gives way to a trade", 120, {{100, 70, Latest}, {100, 70, Stays}}, {0, 100}},
      {"but not one that stays", 120, {{100, 50}, {100, 50}, {100, 50, Stays}}, {70, 0, 50}},
      {"what still fits is not hidden", 120, {{80, 80}, {60, 60}, {30, 30}}, {80, 0, 30}},
      {"a message's window takes what is left", 170, {{100, 50, SpareRoom}, {100, 50}}, {70, 100}},
      {"or nothing", 140, {{100, 50, SpareRoom}, {100, 50}}, {0, 100}},
      {"higher than the column", 40, {{100, 50, Stays}}, {40}},
      {"no column", 0, {{100, 50}, {100, 50, Stays}}, {0, 1}},
  };
  for (const auto& [what, room, windows, heights] : cases) EXPECT_EQ(columnHeights(room, windows), heights) << what;
}

TEST(ColumnHeights, NoneIsCutOffOrHiddenWithoutNeed) {
  // The fixed seed repeats the same numbers in each run, so a failure can be repeated.
  std::mt19937 random(1);
  const auto upTo = [&](int most) { return std::uniform_int_distribution(0, most)(random); };
  for (int round = 0; round < 2000; ++round) {
    std::vector<ColumnWish> windows(static_cast<std::size_t>(1 + upTo(7)));
    for (ColumnWish& window : windows) {
      window.lowest = 20 + upTo(100);
      window.wanted = window.lowest + upTo(200);
      // Draws from the first three claims, SpareRoom, Bag and Window.
      window.claim = static_cast<ColumnWish::Claim>(upTo(2));
    }
    windows[static_cast<std::size_t>(upTo(static_cast<int>(windows.size()) - 1))].claim = Stays;
    // The lowest height is at most 120, so the one window that stays fits into 150 or more, and
    // the sum can be held to the room.
    const int room = 150 + upTo(600);
    const std::vector<int> heights = columnHeights(room, windows);
    EXPECT_LE(std::accumulate(heights.begin(), heights.end(), 0), room);
    int lowest = 0;
    for (std::size_t i = 0; i < windows.size(); ++i)
      if (heights[i] > 0) lowest += windows[i].lowest;
    // A hidden window must not fit even with all shown ones at their lowest. SpareRoom is exempt,
    // as it is measured against full heights.
    for (std::size_t i = 0; i < windows.size(); ++i)
      EXPECT_TRUE(heights[i] > 0 || windows[i].claim == SpareRoom || lowest + windows[i].lowest > room);
  }
}

}  // namespace
}  // namespace qn
