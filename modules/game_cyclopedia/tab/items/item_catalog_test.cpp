/*
 * Checks the rules of the catalog that need no loaded items: the vocation mask, the lines for
 * traders and the reading of a typed price.
 */
#include "modules/game_cyclopedia/tab/items/item_catalog.h"

#include <gtest/gtest.h>

namespace qn::game_cyclopedia {
namespace {

TEST(ItemCatalog, AVocationSeesWhatItMayUse) {
  // Bit 3 is that of base vocation 4, the druid's, and a promoted druid counts as his base.
  const auto forDruids =
      make<ThingType>(ThingCategory::Item, ThingRecord{.market = MarketData{.restrictVocation = 0b1000}});
  const auto forAll = make<ThingType>(ThingCategory::Item, ThingRecord{.market = MarketData{}});
  for (const auto& [vocation, passes] : {std::pair(Vocation::Druid, true),
                                         {Vocation::ElderDruid, true},
                                         {Vocation::Knight, false},
                                         {Vocation::None, false}}) {
    EXPECT_EQ(ItemFilter{vocation}.passes(*forDruids), passes);
    EXPECT_TRUE(ItemFilter{vocation}.passes(*forAll));
  }
}

TEST(ItemCatalog, ATraderIsListedOnceForEachWayThatHeTrades) {
  // The second selling price, 9, is dropped because Hild already has one. On the buying side his
  // first entry has 0 and is skipped, so there the second entry gives price and place.
  const SaleLines lines = formatSaleData({{"Hild", "Town", 1500, 0}, {"Hild", "Mine", 9, 4}});
  EXPECT_EQ(lines.selling, std::vector<std::string>{"1,500 gp, Hild\nResidence: Town"});
  EXPECT_EQ(lines.buying, std::vector<std::string>{"4 gp, Hild\nResidence: Mine"});
}

TEST(ItemCatalog, ATypedPriceIsItsDigits) {
  EXPECT_EQ(typedPrice(""), std::nullopt);
  EXPECT_EQ(typedPrice("gold"), 0u);
  EXPECT_EQ(typedPrice("-1,2x3"), 123u);
  // Thirty digits would not fit into 64 bits.
  EXPECT_EQ(typedPrice(std::string(30, '9')), 999'999'999u);
}

}  // namespace
}  // namespace qn::game_cyclopedia
