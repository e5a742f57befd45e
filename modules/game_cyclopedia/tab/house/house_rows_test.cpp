/*
 * Checks the limits of amounts, the order of houses, the actions on a stranger's transfer and the
 * wording of times. All cases run on plain values, without a session or widgets.
 */
#include "modules/game_cyclopedia/tab/house/house_rows.h"

#include <gtest/gtest.h>

namespace qn::game_cyclopedia {
namespace {

TEST(HouseAmounts, MustFit) {
  // The largest 64-bit number is still accepted, and the next one is not.
  const std::pair<const char*, std::optional<std::uint64_t>> cases[] = {
      {"0", 0}, {"20000", 20000}, {"18446744073709551615", UINT64_MAX}, {"", {}}, {"18446744073709551616", {}}};
  for (const auto& [text, amount] : cases) EXPECT_EQ(amountOf(text), amount) << text;
}

TEST(HouseRows, SortByTheirNumbers) {
  const std::vector<HouseFacts> facts = {{.id = 1, .name = "a", .rent = 900, .sqm = 5},
                                         {.id = 2, .name = "Z", .rent = 1000, .sqm = 9},
                                         {.id = 3, .name = "M", .rent = 80, .sqm = 20}};
  // House 4 has no facts and must be missing from the rows. House 3 has no bid, so "M" comes last
  // by bid and by end.
  auto rows = houseRows({{.houseId = 1, .bidEnd = 50, .hightestBid = 7},
                         {.houseId = 2, .bidEnd = 40, .hightestBid = 30},
                         {.houseId = 3},
                         {.houseId = 4}},
                        facts, "Ann");
  using enum HouseOrder;
  // By name, capitals precede small letters, hence "MZa".
  for (const auto& [order, expected] :
       {std::pair(Name, "MZa"), {Size, "aZM"}, {Rent, "MaZ"}, {Bid, "aZM"}, {AuctionEnd, "ZaM"}}) {
    sortHouses(rows, order);
    std::string names;
    for (const HouseRow& row : rows) names += row.facts.name;
    EXPECT_EQ(names, expected) << int(order);
  }
}

TEST(HouseRows, OfferNothingOfAStrangersTransfer) {
  EXPECT_TRUE(actionsFor({.now = {.state = event::HouseEntry::kInTransfer}}).empty());
}

TEST(HouseTimes, AreNeitherNegativeNorMadeUp) {
  EXPECT_EQ(timeLeftText(4259), "01h 10min");
  EXPECT_EQ(timeLeftText(-4200), "00h 00min");
  EXPECT_EQ(houseTime(0), "?");
}

}  // namespace
}  // namespace qn::game_cyclopedia
