/*
 * Checks fillWidth on a track of 100, from an empty gauge to an overfull one.
 */
#include "modules/game_healthinfo/health_panel.h"

#include <gtest/gtest.h>

namespace qn::game_healthinfo {
namespace {

TEST(HealthPanelFill, IsSeenAndStaysOnItsTrack) {
  // 50.1 becomes 51, so fractions round up. In the last case, value times track would not fit in
  // 32 bits.
  const std::pair<Gauge, int> cases[] = {{{1, 1000}, 2},
                                         {{500, 1000}, 50},
                                         {{501, 1000}, 51},
                                         {{0, 1000}, 0},
                                         {{5, 0}, 0},
                                         {{2000, 1000}, 100},
                                         {{2'000'000'000, 4'000'000'000}, 50}};
  for (const auto& [gauge, width] : cases) EXPECT_EQ(fillWidth(gauge, 100), width) << gauge.value;
}

}  // namespace
}  // namespace qn::game_healthinfo
