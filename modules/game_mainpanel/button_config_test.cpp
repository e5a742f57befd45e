/*
 * Checks that a settings node with faults in it is read as far as it can be, and that an
 * arrangement survives a game that lacks some of the buttons.
 */
#include "modules/game_mainpanel/button_config.h"

#include <gtest/gtest.h>

namespace qn::game_mainpanel {
namespace {

std::string ids(const std::vector<ButtonEntry>& entries) {
  std::string text;
  for (const ButtonEntry& entry : entries) text += entry.id;
  return text;
}

TEST(ButtonConfig, ReadsWhatMakesSense) {
  const Record shown{{"visible", true}};
  ButtonConfig config(
      {{"buttons", Record{{"a", shown}, {"b", shown}, {"c", shown}, {"d", Record{{"visible", "false"}}}, {"e", 5}}},
       {"order", Record{{"10", "a"}, {"2", "c"}, {"x", "b"}, {"3", "c"}, {"4", true}, {"7", "gone"}}}});
  // By number the order is c, c again, a value that is no text, "gone" and a. The place of b has
  // no number, so b comes last.
  EXPECT_EQ(ids(config.displayed()), "cab");
  EXPECT_EQ(ids(config.available()), "d");

  config.match({{"new"}, {"a"}, {"c"}, {"d"}});
  // The id "gone" has no entry and is dropped; b is missing now and never had a place.
  EXPECT_EQ(config.node().get("order"), Value(List{"c", "a", "new"}));
  EXPECT_FALSE(config.move("c", -1));
  EXPECT_FALSE(config.move("new", 1));
  EXPECT_FALSE(config.move("d", -1));
}

TEST(ButtonConfig, KeepsTheArrangementOfButtonsThatAnotherGameLacks) {
  const std::vector<ButtonEntry> newer = {{"a"}, {"prey"}, {"forge"}, {"b"}};
  ButtonConfig config;
  config.match(newer);
  config.setVisible({"prey"}, false);

  config.match({{"a"}, {"b"}});
  EXPECT_EQ(ids(config.displayed()) + "," + ids(config.available()), "ab,");
  EXPECT_TRUE(config.move("b", -1));
  EXPECT_EQ(ids(config.displayed()), "ba");

  ButtonConfig later(config.node());
  later.match(newer);
  // Hiding prey left a, forge, b. The move swapped a and b around the missing forge, and the node
  // carried that over.
  EXPECT_EQ(ids(later.displayed()) + "," + ids(later.available()), "bforgea,prey");
}

}  // namespace
}  // namespace qn::game_mainpanel
