#include "engine/system/merge.h"

#include <gtest/gtest.h>

#include "engine/system/data.h"

namespace qn {
namespace {

TEST(Merge, KeepsWhatBothHaveChanged) {
  const struct {
    const char *before, *ours, *theirs, *both;
  } cases[] = {
      // One side, both sides, and the same thing on both.
      {R"({"a":1})", R"({"a":1})", R"({"a":2})", R"({"a":2})"},
      {R"({"a":1,"b":1})", R"({"a":2,"b":1})", R"({"a":1,"b":2})", R"({"a":2,"b":2})"},
      {R"({"a":1})", R"({"a":2})", R"({"a":3})", R"({"a":2})"},
      // Entries of records come and go.
      {R"({"a":1,"b":1})", R"({"b":1})", R"({"a":1,"b":1,"c":1})", R"({"b":1,"c":1})"},
      {R"({"a":{"x":1,"y":1}})", R"({"a":{"x":2,"y":1}})", R"({"a":{"x":1}})", R"({"a":{"x":2}})"},
      {R"({"a":1})", "[]", R"({"a":1,"b":1})", R"({"b":1})"},
      // Lists
      {"[1,2,3]", "[1,3,4]", "[1,2,5]", "[1,4,5]"},
      {"null", R"(["Ann"])", R"(["Bo"])", R"(["Ann","Bo"])"},
      {"[1]", "[1,2]", "[1,2]", "[1,2]"},
      {"[1,1]", "[1,1,1]", "[1]", "[1,1]"},
      {R"([{"at":{"x":1}}])", R"([{"at":{"x":1}},{"at":{"x":2}}])", R"([{"at":{"x":3}}])",
       R"([{"at":{"x":2}},{"at":{"x":3}}])"},
      // Lists of ids keep their places, rows of a table stay whole.
      {"[[1],[2]]", "[[1,3],[2]]", "[[1,4],[]]", "[[1,3,4],[]]"},
      {R"([[1,"a"]])", R"([[1,"a"],[2,"b"]])", R"([[3,"c"]])", R"([[2,"b"],[3,"c"]])"},
      // Records too, while none is added or moved; the order of their names says nothing.
      {R"([{"rules":[1]},{"rules":[]}])", R"([{"rules":[1,2]},{"rules":[]}])", R"([{"rules":[1,3]},{"rules":[]}])",
       R"([{"rules":[1,2,3]},{"rules":[]}])"},
      {R"([{"a":1,"b":1}])", R"([{"b":1,"a":1},{"c":1}])", R"([{"a":1,"b":1},{"d":1}])",
       R"([{"b":1,"a":1},{"c":1},{"d":1}])"},
  };
  for (const auto& [before, ours, theirs, both] : cases)
    EXPECT_EQ(jsonEncode(merged(jsonDecode(before), jsonDecode(ours), jsonDecode(theirs))), both)
        << before << " became " << ours << " and " << theirs;
}

}  // namespace
}  // namespace qn
