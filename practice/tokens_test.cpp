/*
 * Checks a known code and when an old one expires.
 */
#include "practice/tokens.h"

#include <gtest/gtest.h>

namespace qn::practice {
namespace {

TEST(Tokens, AreThoseOfTheStandardAndGrowOld) {
  constexpr const char* kSecret = "12345678901234567890";
  EXPECT_EQ(tokenAt(kSecret, 1'111'111'109), "081804");
  // The code belongs to seconds 30 to 59; at 89 that is the step before, at 90 two back.
  EXPECT_TRUE(isValidToken("287082", kSecret, 89));
  EXPECT_FALSE(isValidToken("287082", kSecret, 90));
}

}  // namespace
}  // namespace qn::practice
