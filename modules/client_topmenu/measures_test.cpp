/*
 * Checks the ping levels on both sides of each bound, one full text, and the summary of frame
 * rates.
 */
#include "modules/client_topmenu/measures.h"

#include <gtest/gtest.h>

namespace qn::client_topmenu {
namespace {

TEST(Measures, SayHowThingsAre) {
  const std::pair<int, std::string> levels[] = {{-1, "unknown"}, {0, "low"},      {249, "low"},
                                                {250, "medium"}, {499, "medium"}, {500, "high"}};
  for (const auto& [ping, level] : levels) EXPECT_EQ(lagOf(ping).level, level) << ping;
  EXPECT_EQ(lagOf(249).onMap, "Low lag (249 ms)");

  FrameRates rates;
  // The mean would be about 53.7; the expected 50 is (40 + 61) / 2 in whole numbers.
  for (int rate : {60, 40, 61}) rates.add(rate);
  EXPECT_EQ(rates.text(), "Min: 40\nMid: 50\nMax: 61");
}

}  // namespace
}  // namespace qn::client_topmenu
