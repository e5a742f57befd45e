/*
 * Checks freePlace against a table of obstacles on one map, each with the place expected.
 */
#include "engine/view/free_place.h"

#include <gtest/gtest.h>

#include <vector>

namespace qn {
namespace {

TEST(FreePlace, IsTheNearestThatCoversNothing) {
  constexpr Rect kMap{0, 0, 800, 600}, kText{300, 200, 200, 40};
  struct Case {
    const char* what;
    std::vector<Rect> taken;
    Rect wanted;
    std::optional<Rect> place;
  };
  // Into the corner: column 300 leads down to 550, where the second rectangle pushes on to 600,
  // off the map. Column 590 just passes that one and ends at 550, 290 aside and 350 down.
  const Case cases[] = {
      {"free", {{0, 240, 800, 100}}, kText, kText},
      {"above a bar", {{0, 230, 800, 100}}, kText, Rect{300, 190, 200, 40}},
      {"above two", {{0, 230, 800, 100}, {200, 170, 400, 30}}, kText, Rect{300, 130, 200, 40}},
      {"beside a column", {{480, 0, 320, 600}}, kText, Rect{280, 200, 200, 40}},
      {"below a window at the top", {{0, 0, 800, 210}}, kText, Rect{300, 210, 200, 40}},
      {"into the corner that is left", {{0, 0, 800, 550}, {0, 0, 590, 600}}, kText, Rect{590, 550, 200, 40}},
      {"inside the map", {}, {-50, 590, 200, 40}, Rect{0, 560, 200, 40}},
      {"no room", {{0, 0, 800, 600}}, kText, {}},
  };
  for (const Case& c : cases) EXPECT_EQ(freePlace(c.wanted, c.taken, kMap), c.place) << c.what;
}

}  // namespace
}  // namespace qn
