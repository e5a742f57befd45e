/*
 * Checks how a description's text becomes lines with icons, and how a flat list of categories
 * becomes an ordered tree.
 */
#include <gtest/gtest.h>

#include "modules/game_store/description.h"
#include "modules/game_store/offers.h"

namespace qn::game_store {
namespace {

TEST(StoreDescription, TagsBecomeIconsAndMarkupGoes) {
  // A tag counts only at the very start of a line, so " {once}" keeps its braces. Unknown tags and
  // a limit without a number stay as text, and blank lines vanish.
  const std::pair<const char*, DescriptionLine> cases[] = {
      {"<b>Two</b>&nbsp;words", {"Two words"}},
      {"{limit|5} at once", {"maximum amount that can be owned by character: 5 at once", 6}},
      {"{boxicon}  two words ", {"two words", 3}},
      {"{once}", {"can only be purchased once", 6}},
      {"{star} new", {"new", DescriptionLine::kStar}},
      {"{unknown} text", {"{unknown} text"}},
      {"{infoicon} text", {"{infoicon} text"}},
      {"{limit|x}", {"{limit|x}"}},
      {" {once}", {"{once}"}},
      {"\r\n \n&#8226;1 <> 2 < 3\r", {"- 1 <> 2 < 3"}},
  };
  for (const auto& [text, line] : cases) EXPECT_EQ(descriptionLines(text), std::vector{line}) << text;
}

TEST(StoreCategories, HaveAFixedOrderAndTwoLevels) {
  // Four of the six entries reach the top level. "Potions" goes under "Consumables" although it is
  // listed first, and "Too deep" is dropped because its parent is itself a subcategory.
  const auto tree = categoryTree({{"Odd"},
                                  {"Extras"},
                                  {"Potions", "Consumables"},
                                  {"Home", {}, {"own.png"}},
                                  {"Consumables"},
                                  {"Too deep", "Potions"}},
                                 true);
  ASSERT_EQ(tree.size(), 4u);
  EXPECT_EQ(tree[0].icon, "own.png");
  EXPECT_EQ(tree[1].name + tree[2].name + tree[3].name, "ConsumablesExtrasOdd");
  ASSERT_EQ(tree[1].subCategories.size(), 1u);
  EXPECT_TRUE(tree[1].subCategories[0].subCategories.empty());
  EXPECT_TRUE(categoryTree({}, false).empty());
}

}  // namespace
}  // namespace qn::game_store
