/*
 * Checks the market's rules as plain functions, then its window through a loaded module.
 * MarketTest brings a character into play with 10,000 gold and a small depot, and acts as the
 * server: answer() delivers offers one by one and then the message that completes them. select()
 * has to come before an item's offers are answered, since an answer that does not match the
 * selection is dropped. What the client sends is read back with sent().
 */
#include "modules/game_market/market.h"

#include "engine/protocol/messages/store.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/view/item_view.h"
#include "modules/game_market/offer_form.h"
#include "modules/game_market/test_wares.h"
#include "modules/game_market/wording.h"
#include "modules/module_test.h"

namespace qn::game_market {
namespace {

TEST(MarketRules, Fee) {
  // The cases pin a fee of two percent with a floor and a cap: 30 * 10 = 300 would give 6 but
  // costs 20, 1234 * 7 = 8638 gives 172.76 and is rounded up to 173, and 1,000,000 * 100 would
  // give 2,000,000 but stops at 1,000,000.
  const std::array<std::int64_t, 3> cases[] = {
      {30, 10, 20}, {1234, 7, 173}, {1'000'000, 100, 1'000'000}, {kHighestPiecePrice, 64'000, 1'000'000}};
  for (const auto& [price, amount, fee] : cases) EXPECT_EQ(marketFee(price, amount), fee) << price;
}

TEST(MarketRules, AmountsOfANewOffer) {
  const Ware coin{kCoinItem}, other{1};
  EXPECT_EQ(amountsToOffer(other, true, 3, affordable(10'000, 3)), (AmountRange{1, 3333, 1}));
  EXPECT_EQ(amountsToOffer(other, true, 1, 2'000'000).most, 64'000);
  // At price 0 neither the money nor the highest piece price sets a bound, so the 2000 pieces for
  // an item that does not stack remain.
  EXPECT_EQ(amountsToOffer(other, false, 0, affordable(5, 0)).most, 2000);
  EXPECT_EQ(amountsToOffer(other, true, 600'000'000'000, 9).most, 1);
  // 24 coins do not fill a lot of 25, so the range is empty; the 1010 coins below make 40 lots,
  // which is 1000.
  EXPECT_EQ(amountsToOffer(coin, true, 1, 24).most, 0);
  EXPECT_EQ(amountsToOffer(coin, true, 1, 1010), (AmountRange{25, 1000, 25}));
  EXPECT_EQ(amountsToOffer(coin, true, 1, 2'000'000).most, 64'000);
}

TEST(MarketRules, ThePriceFieldHoldsTwelveDigits) {
  EXPECT_EQ(priceDigits("12a3"), "123");
  EXPECT_EQ(priceDigits("1234567890123"), "123456789012");
  EXPECT_EQ(priceDigits("12345678901234"), "999999999999");
}

TEST(MarketRules, AcceptedOffersHaveTwoStates) {
  EXPECT_EQ(stateText(3) + "|" + stateText(255) + "|" + stateText(4), "Accepted|Accepted|");
}

TEST(MarketRules, CategoriesInTheirOrder) {
  const std::vector<Category> list = categoryList();
  ASSERT_EQ(list.size(), 28u);
  EXPECT_EQ(list[0].label + list[1].label + list[6].label + list[21].label + list[27].label,
            "ArmorsAmuletsFist WeaponsWeapons: AmmoWeapons: All");
}

struct MarketTest : ModuleTest {
  enum : std::uint16_t { kPlain = kFirstWare, kClassFour = kFirstWare + 4 };

  MarketTest() {
    load({"game_market"});
    defineWares(5);
    play(1525);
    server(event::ResourcesBalanceChange{10'000, ResourceType::BankBalance});
    server(event::MarketEnter{{{kClassFour, {2}, 5}, {kClassFour, {0}, 7}}});
  }
  template <class T = Widget>
  static T& in(const char* panel, const char* id) {
    return root().find(panel).find<T>(id);
  }
  static ListView& sales(const char* panel = "mainMarket") { return in<ListView>(panel, "sellOffersList"); }
  void select(std::uint16_t itemId) {
    loaded<Market>()->onShowRedirect(*ThingTypes::the().thingType(itemId));
    // Takes away what the selection itself has sent, so that a later sent() sees just what the
    // test's own steps caused.
    sent();
  }
  static event::MarketReadOffer sale(std::uint32_t counter, std::uint16_t amount = 5, std::uint64_t price = 10) {
    return {1, amount, counter, kPlain, "Bob", price, 0, 1000};
  }
  static void answer(const event::MarketBrowse& end, const std::vector<event::MarketReadOffer>& offers) {
    for (event::MarketReadOffer offer : offers) {
      offer.var = static_cast<std::uint8_t>(end.kind);
      server(offer);
    }
    server(end);
  }
};

TEST_F(MarketTest, AnAnswerForAnotherItemOrTierIsDropped) {
  select(kClassFour);
  answer({3, kPlain}, {sale(1)});
  answer({3, kClassFour, 1}, {sale(2)});
  EXPECT_EQ(sales().count(), 0u);
  // Just these two may show: the offers of a dropped answer are taken out of the visit before it
  // is dropped, or four would be listed here.
  answer({3, kClassFour}, {sale(3), sale(4)});
  EXPECT_EQ(sales().count(), 2u);
}

TEST_F(MarketTest, LaterAnswersOnlyUpdate) {
  select(kPlain);
  answer({3, kPlain}, {sale(1), sale(2)});
  answer({3, kPlain}, {sale(9)});
  // Amount 0 ends offer 1 but keeps its row and the selection on it, so the button must be
  // disabled instead of passing on to offer 2.
  answer({3, kPlain}, {sale(1, 0)});
  EXPECT_FALSE(in("mainMarket", "sellAcceptButton").isEnabled()) << "the offer that has ended, or another";
  sales().select(1);
  answer({3, kPlain}, {sale(2, 3)});
  ASSERT_EQ(sales().count(), 2u);
  EXPECT_EQ(sales().selected<Offer>()->amount, 3);
}

TEST_F(MarketTest, TheAmountIsForAnOfferAsItStands) {
  select(kPlain);
  answer({3, kPlain}, {sale(1), sale(2)});
  auto& amount = in<ScrollBar>("mainMarket", "amountSellScrollBar");
  amount.setValue(3);
  in("mainMarket", "createOfferBuy").click();
  in("mainMarket", "piecePriceCreate").setText("3");
  in("mainMarket", "createButton").click();
  pass(600);  // the whole list is asked for anew
  // Offer 1 comes back with the same key and amount, so the 3 he chose stays although the list is
  // replaced as a whole.
  answer({3, kPlain}, {sale(1), sale(2), sale(3)});
  EXPECT_EQ(amount.value(), 3);
  // Now it has 4 pieces instead of 5, so the amount falls back to the least, 1.
  answer({3, kPlain}, {sale(1, 4)});
  EXPECT_EQ(amount.value(), 1);
}

TEST_F(MarketTest, WhatAnotherWindowKnowsAddsToWhatTheServerHasTold) {
  loaded<Market>()->hide();
  // These entries name no tier and so count for any: for the second item tier 0 keeps the larger 7
  // over 6, and tier 2 rises from 5 to 6.
  loaded<Market>()->openWith({{kPlain, {}, 3}, {kClassFour, {}, 6}});
  runScript(
      fmt::format("local count = modules.game_market.getDepotItemCount "
                  "assert(count({0}, 0) == 3 and count({1}, 0) == 7 and count({1}, 2) == 6)",
                  +kPlain, +kClassFour));
}

TEST_F(MarketTest, NothingIsAcceptedThatHeCannotPay) {
  select(kPlain);
  // With 10,000 gold the first offer is one gold too dear, so its range is empty and accepting
  // returns early. Price 0 must not be divided by, and the largest unsigned price would turn
  // negative if it were cast to a signed number.
  answer({3, kPlain}, {sale(1, 5, 10'001), sale(2, 5, 0), sale(3, 5, ~std::uint64_t{0})});
  runScript("modules.game_market.onAcceptSellOffer() modules.game_market.onAcceptBuyOffer()");
  EXPECT_EQ(sent(), "");
  server(event::ResourcesBalanceChange{1, ResourceType::GoldEquipped});
  EXPECT_TRUE(in("mainMarket", "sellAcceptButton").isEnabled());
  sales().select(1);
  EXPECT_EQ(in<ScrollBar>("mainMarket", "amountSellScrollBar").maximum(), 5);
}

TEST_F(MarketTest, TheFeeCountsForABuyOffer) {
  select(kPlain);
  in("mainMarket", "createOfferBuy").click();
  in("mainMarket", "piecePriceCreate").setText("3");
  // The bar stops at 10,000 / 3 = 3333 pieces, since its range leaves out the fee. That makes
  // 9,999 and a fee of 200, so the form has to refuse 10,199.
  in<ScrollBar>("mainMarket", "amountCreateScrollBar").setValue(1e9);
  in("mainMarket", "createButton").click();
  EXPECT_EQ(sent(), "");
  EXPECT_EQ(root().children().back()->find("content").text(),
            "Insufficient gold. You need 10,199 gold to create this buy offer.");
}

TEST_F(MarketTest, EachTierShowsItsOwnCount) {
  select(kClassFour);
  auto& items = in<ListView>("contentPanel", "itemList");
  EXPECT_EQ(items.count(), 11u);
  std::map<int, std::int64_t> counts;
  for (Widget* view : items.descendantsById("item"))
    counts[static_cast<ItemView*>(view)->itemTier()] = static_cast<ItemView*>(view)->itemCount();
  EXPECT_EQ(std::tuple(counts.at(0), counts.at(1), counts.at(2)), std::tuple(7, 0, 5));
}

TEST_F(MarketTest, ALoneOwnOfferStaysUntilItIsCancelled) {
  const Widget& heading = in("currentOffers", "sellOffersLabel");
  answer({2}, {sale(1)});
  answer({2}, {sale(1)});
  EXPECT_EQ(heading.text(), "Sell Offers (1):");
  in("currentOffers", "sellCancelOffer").click();
  // The same message after a click on the cancel button counts as its confirmation and takes the
  // row away.
  answer({2}, {sale(1)});
  EXPECT_EQ(heading.text(), "Sell Offers (0):");
  EXPECT_FALSE(in("currentOffers", "sellCancelOffer").isEnabled());
}

TEST_F(MarketTest, AnEmptyAnswerEmptiesWhatWasAskedFor) {
  for (const auto& [kind, panel] : {std::pair<std::uint16_t, const char*>{1, "offerHistory"}, {2, "currentOffers"}}) {
    answer({kind}, {sale(1), sale(2)});
    EXPECT_EQ(sales(panel).count(), 2u);
    // With no rows collected, the kind alone tells which page the answer is for.
    answer({kind}, {});
    EXPECT_EQ(sales(panel).count(), 0u);
  }
}

TEST_F(MarketTest, DetailsWithoutNameOrTransactions) {
  select(kPlain);
  // The entry with empty text gives no line, and 30 has no name, so its number is shown. The first
  // statistic has no transactions and must give 0 instead of dividing by zero; the second gives
  // 1000 / 4 = 250.
  server(event::MarketDetail{kPlain, {{30, "new"}, {2, ""}, {1, "7"}}, {{.totalPrice = 5}}, {{0, 0, 4, 1000}}});
  const auto& lines = in("detailsMarket", "detailsList").children();
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0]->text() + lines[1]->text(), "Armor: 7Detail 30: new");
  const auto averages = root().descendantsById("avgPrice");
  EXPECT_EQ(averages.at(0)->text() + averages.at(1)->text(), "Average Price: 0 goldAverage Price: 250 gold");
}

TEST_F(MarketTest, CoinsAreThoseLastToldOf) {
  const auto expectCoins = [](int count) {
    runScript(fmt::format("assert(modules.game_market.getDepotItemCount({}) == {})", kCoinItem, count));
    EXPECT_EQ(in("coinPanel", "gold").text(), std::to_string(count));
  };
  server(event::ParseStoreGetCoin{7, 123});
  expectCoins(123);
  server(event::ResourcesBalanceChange{50, ResourceType::TransferableCoins});
  expectCoins(50);
}

TEST_F(MarketTest, TheNextCharacterFindsNothing) {
  answer({1}, {sale(1)});
  play(1525);
  runScript("modules.game_market.toggle() assert(modules.game_market.getDepotItemCount(1004) == 0)");
  EXPECT_EQ(sales("offerHistory").count(), 0u);
}

TEST_F(MarketTest, ScriptsCallIt) {
  // Entries from scripts may hold item, tier and count, or item and count for any tier, or an item
  // alone, which counts as 0.
  runScript(R"(
    local market = modules.game_market
    market.onMarketEnter({{7, 2, 5}, {7, 0, 7}, {8, 9}, {9}}, 0, 0, 0)
    assert(market.getDepotItemCount(7, 2) == 5 and market.getDepotItemCount(7) == 7 and market.getDepotItemCount(7, 1) == 0)
    assert(market.getDepotItemCount(8, 3) == 9 and market.getDepotItemCount(9) == 0)
    assert(market.convertGold() == "0" and market.convertGold(20, true) == "+20" and market.convertGold(-5000, true) == "-5,000")
    assert(market.convertLongGold("x") == "0" and market.convertLongGold(999999) == "1000.0K" and convertLongGold(1500) ~= "1.5K")
    assert(market.getCoinStepValue() == 1 and market.getCoinStepValue(100) == 10 and market.getCoinStepValue(9999999) == 100000)
    assert(matchText("Golden Armor", "gold") and not matchText(nil, "") and not matchText("ab", "."))
    local pieces = {}
    market.setStringColor(pieces, "sword", "red")
    assert(pieces[1] == "{sword, red}" and market.setStringColor("Fire Sword", "sword", "red") == "Fire {red,Sword}")
    assert(market.translateWheelVocation(14) == "Elder Druid" and market.MarketSellStatus[0] == "Active")
    market.sendMarketAction(3)
  )");
  // No item is selected in this test, so the market action must send nothing.
  EXPECT_EQ(sent(), "");
}

}  // namespace
}  // namespace qn::game_market
