/*
 * Checks that Position::parse accepts blanks, clamps numbers out of range and puts 0 for parts it
 * cannot read.
 */
#include "engine/protocol/records.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

TEST(PositionTest, ATextOfAnyNumbersIsAPlace) {
  const struct {
    const char* text;
    Position read;
  } cases[] = {{"100, 200,7", {100, 200, 7}}, {"1e300,-5,99999999999", {65535, 0, 255}}, {"x,3", {0, 3, 0}}, {"", {}}};
  for (const auto& c : cases) EXPECT_EQ(Position::parse(c.text), c.read) << c.text;
}

}  // namespace
}  // namespace qn
