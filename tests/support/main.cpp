// The start of every room's test program. With --folder=modules/game_minimap it runs the tests of that folder alone.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/test_log.h"

namespace {

/// What is logged between two tests counts for the second.
class LogCheck : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo& test) override {
    qn::allowLog("no font is defined");  // once, in whichever test first measures a text without the modules
    if (const std::string faults = qn::takeLogFaults(); !faults.empty())
      ADD_FAILURE_AT(test.file(), test.line()) << faults;
  }
};

/// The filter for all tests that stand in this folder.
std::string testsIn(std::string_view folder) {
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  const std::string part = "/" + std::string(folder) + "/";
  std::string filter;
  for (int i = 0; i < all.total_test_suite_count(); ++i) {
    const testing::TestSuite& suite = *all.GetTestSuite(i);
    for (int j = 0; j < suite.total_test_count(); ++j)
      if (const testing::TestInfo& test = *suite.GetTestInfo(j); std::strstr(test.file(), part.c_str()))
        filter += fmt::format("{}.{}:", suite.name(), test.name());
  }
  return filter;
}

}  // namespace

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  constexpr std::string_view kFolder = "--folder=";
  if (count > 1 && std::string_view(arguments[1]).starts_with(kFolder)) {
    const std::string filter = testsIn(arguments[1] + kFolder.size());
    if (filter.empty()) {
      fmt::print(stderr, "There are no tests in this folder.\n");
      return 1;
    }
    GTEST_FLAG_SET(filter, filter);
  }
  qn::watchLog();
  testing::UnitTest::GetInstance()->listeners().Append(new LogCheck);
  return RUN_ALL_TESTS();
}
