/*
 * Checks the merging of routes and JSON by comparing whole results. Each route test changes two
 * copies of one list in different ways and merges them against it, so additions, deletions and
 * their order are tested together.
 */
#include "mods/game_bot/merged_configs.h"

#include <gtest/gtest.h>

namespace qn::game_bot {
namespace {

// One line of text for a whole route makes a failed comparison easy to read.
std::string texts(const Rows& rows) {
  std::string text;
  for (const auto& [kind, value] : rows) text += kind + ":" + value + " ";
  return text;
}

TEST(MergedConfigs, ARouteKeepsTheWaypointsOfBothClients) {
  const Rows before{{"label", "a"}, {"goto", "1"}, {"goto", "2"}, {"gotolabel", "a"}, {"config", "old"}};
  Rows ours = before, theirs = before;
  // Ours drops "goto 1" and theirs "goto 2", so neither is left. Both add a row before
  // "gotolabel", where ours comes first.
  ours.erase(ours.begin() + 1);
  ours.insert(ours.begin() + 2, {"say", "ours"});
  ours.back()[1] = "ours";
  theirs.erase(theirs.begin() + 2);
  theirs.insert(theirs.begin() + 2, {"say", "theirs"});
  theirs.back()[1] = "theirs";
  EXPECT_EQ(texts(mergedRows(before, ours, theirs)), "label:a say:ours say:theirs gotolabel:a config:ours ");
  EXPECT_EQ(texts(mergedRows(before, before, theirs)), texts(theirs));
  EXPECT_EQ(texts(mergedRows(before, ours, before)), texts(ours));
}

TEST(MergedConfigs, ARouteKeepsWaypointsThatAreAlike) {
  const Rows before{{"say", "hi"}, {"delay", "500"}, {"say", "yes"}, {"label", "b"}};
  Rows ours = before, theirs = before;
  ours.push_back({"say", "bye"});
  // The added pair equals the rows behind it, so matching by value alone would not do: both pairs
  // must be there afterwards.
  theirs.insert(theirs.begin() + 1, {{"delay", "500"}, {"say", "yes"}});
  EXPECT_EQ(texts(mergedRows(before, ours, theirs)), "say:hi delay:500 say:yes delay:500 say:yes label:b say:bye ");
}

TEST(MergedConfigs, AnUnreadableTextChangesNothing) {
  // Ours comes back letter for letter, not encoded anew.
  EXPECT_EQ(mergedJson(R"({"a": 1})", R"({"a": 2})", "{broken"), R"({"a": 2})");
}

}  // namespace
}  // namespace qn::game_bot
