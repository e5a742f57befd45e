/*
 * Checks which centred part of an image fills a window without distortion: a square window gets
 * 1080 of the 1920 columns, starting at 420.
 */
#include "modules/client_background/background.h"

#include <gtest/gtest.h>

namespace qn::client_background {
namespace {

TEST(Background, CoversEveryWindowWithoutStretching) {
  EXPECT_EQ(coveringPart({1920, 1080}, {960, 540}), (Rect{0, 0, 1920, 1080}));
  EXPECT_EQ(coveringPart({1920, 1080}, {500, 500}), (Rect{420, 0, 1080, 1080}));
  EXPECT_EQ(coveringPart({1920, 1080}, {3840, 1080}), (Rect{0, 270, 1920, 540}));
  EXPECT_EQ(coveringPart({1920, 1080}, {}), Rect());
}

}  // namespace
}  // namespace qn::client_background
