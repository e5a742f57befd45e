/*
 * Checks that probes count only between resume and pause, and that the names kept apart have a
 * bound.
 */
#include "engine/base/statistics.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"

namespace qn {
namespace {

TEST(Statistics, CountsOnlyWhileOnAndTellsBoundedlyManyApart) {
  Statistics::resume();
  for (unsigned line = 1; line <= 5000; ++line) const ProfileScope probe(Work::Script, "a", line);
  Statistics::pause();
  { const ProfileScope probe(Work::Message, "late"); }
  const std::string report = Statistics::report(Work::Script, 9999, false);
  // A thousand names get rows of their own; the other 4000 share the last one.
  EXPECT_EQ(split(report, '\n').size(), 1001u);
  EXPECT_NE(report.find("(others)|4000|"), report.npos);
  EXPECT_EQ(Statistics::report(Work::Message, 9, false), "");
}

}  // namespace
}  // namespace qn
