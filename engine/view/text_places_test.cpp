/*
 * Checks both directions against the same obstacles, where an empty result means that no place is
 * left on the map.
 */
#include "engine/view/text_places.h"

#include <gtest/gtest.h>

#include <vector>

namespace qn {
namespace {

TEST(TextPlaces, ATextGoesStraightPastWhatIsInTheWay) {
  constexpr Rect kMap{0, 0, 800, 600}, kText{300, 200, 200, 40};
  struct Case {
    const char* what;
    std::vector<Rect> taken;
    std::optional<Rect> above, below;
  };
  // In "two", the way up goes from 200 to 190, which meets the second rectangle, and on to 130. In
  // "free", touching at 240 is no overlap.
  const Case cases[] = {
      {"free", {{0, 240, 800, 100}}, kText, kText},
      {"two", {{0, 230, 800, 100}, {200, 170, 400, 30}}, Rect{300, 130, 200, 40}, Rect{300, 330, 200, 40}},
      {"a window at the top", {{0, 0, 800, 210}}, {}, Rect{300, 210, 200, 40}},
      {"a window over everything", {kMap}, {}, {}},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(freePlaceAbove(kText, c.taken, kMap), c.above) << c.what;
    EXPECT_EQ(freePlaceBelow(kText, c.taken, kMap), c.below) << c.what;
  }
}

}  // namespace
}  // namespace qn
