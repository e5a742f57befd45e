/*
 * Checks sizes and positions on displays with and without X11, at densities 1 and 2, and on a
 * monitor that does not begin at 0.
 */
#include "modules/startup/placement.h"

#include <gtest/gtest.h>

namespace qn::startup {
namespace {

TEST(Placement, KeepsTheWindowOnTheDisplay) {
  const Display desktop{{0, 0, 1280, 1024}};
  // Without X11 no title bar is taken off: (1280 - 1020) / 2 = 130 and (1024 - 644) / 2 = 190.
  EXPECT_EQ(centered(desktop, kDefaultSize), (Point{130, 190}));
  EXPECT_EQ(openedPosition(desktop, kDefaultSize, {-50, 20}), (Point{0, 20}));
  const Display right{{1366, 0, 1920, 1080}, 1, true};
  EXPECT_EQ(centered(right, {1020, 640}), (Point{1816, 200}));
  EXPECT_EQ(openedPosition(right, {1020, 640}, {1500, 50}), (Point{1500, 50}));
  // The lowest place is 1080 - 40 - 640 = 400, and the monitor begins at 1366.
  EXPECT_EQ(openedPosition(right, {1020, 640}, {100, 900}), (Point{1366, 400}));

  const Display x11{{0, 0, 1366, 768}, 2, true};
  // 1600 x 1200 is wanted, but the room is 1366 x (768 - 80).
  EXPECT_EQ(openedSize(x11, scaled({800, 600}, 2)), (Size{1366, 688}));
  EXPECT_EQ(openedPosition(x11, {1366, 688}, {40, 40}), (Point{0, 0}));
  EXPECT_EQ(centered({{0, 0, 1280, 800}, 1, true}, {1280, 760}), (Point{0, 0}));
  // Closed before the desktop's scale was raised
  EXPECT_EQ(openedSize({{0, 0, 3840, 2160}, 2, true}, kDefaultSize), (Size{2040, 1288}));
  EXPECT_EQ(defaultSize({{0, 0, 3840, 2160}, 2, true}), (Size{2040, 1288}));
  EXPECT_TRUE(hasRoom({{0, 0, 3840, 2160}, 2, true}));
  // The desktop's title bar needs room too.
  EXPECT_FALSE(hasRoom({{0, 0, 1920, 1080}, 2, true}));
  EXPECT_EQ(defaultSize({{0, 0, 1920, 1080}, 2, true}), (Size{1920, 1000}));
  EXPECT_EQ(minimumSize({{0, 0, 800, 600}, 1, true}), (Size{800, 560}));
  // A phone has a fixed minimum, whatever its area.
  EXPECT_EQ(minimumSize({{0, 0, 800, 600}, 1, false, true}), (Size{640, 360}));
}

}  // namespace
}  // namespace qn::startup
