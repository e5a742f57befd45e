/*
 * Plays trades through the module as a server and a player would: messages go in with server(),
 * time goes on with pass(), and the requests that come out are read with sent(). Several tests run
 * with an older version and with 1525, and the helpers of the fixture find the matching widgets of
 * whichever interface is up. The last test needs no messages and calls the rule for purchases
 * directly.
 */
#include "modules/game_npctrade/npc_trade.h"

#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/hunting.h"
#include "engine/protocol/messages/player.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/module_test.h"

namespace qn::game_npctrade {
namespace {

struct NpcTradeTest : ModuleTest {
  NpcTradeTest() { load({"game_npctrade"}); }
  static NpcTrade& trade() { return *loaded<NpcTrade>(); }

  /// He buys coins and swords, of which the player has so many.
  void open(std::uint32_t coins, std::uint32_t swords) {
    // The numbers of a row are weight, buy price and sell price. The coin has no buy price, so it
    // is in the sell list alone, while the sword of 2.50 oz is in both.
    server(event::OpenNpcTrade{{{{kCoin}, "coin", 0, 0, 1}, {{kSword}, "sword", 250, 30, 10}}});
    server(event::PlayerGoods{95, {{{kCoin}, coins}, {{kSword}, swords}}});
    pass(1);
    // Drops the requests made so far, so that a test sees just those it causes itself.
    sent();
  }
  // The legacy window is found by its id from the root, the NPC window is the module's own
  // interface.
  static Widget& window() { return trade().isLegacyMode() ? root().find("npcWindow") : trade().ui(); }
  static Widget& tradeButton() { return window().find(trade().isLegacyMode() ? "tradeButton" : "toggleButton"); }
  static ListView& openSellList() {
    window().find(trade().isLegacyMode() ? "sellTab" : "tabSell").click({});
    return window().find<ListView>(trade().isLegacyMode() ? "itemsPanel" : "tradeListScroll");
  }
  /// The amounts of the sales that were asked for.
  std::string sales() {
    std::string amounts;
    // The lines below are views into this string, so it has to outlive the loop.
    const std::string requests = sent();
    for (std::string_view line : split(requests, '\n'))
      if (line.starts_with("sellToNpc"))
        amounts += std::to_string(std::atoi(line.data() + line.find_first_of("0123456789", line.find("amount")))) + " ";
    return amounts;
  }
};

// The player wears 60 of 100 coins, which leaves 40. Of two worn swords one has an active
// imbuement, and the server has not counted that one among the 5, so just the other is taken off
// and 4 remain.
TEST_F(NpcTradeTest, WhatIsWornIsNotSoldUnlessTheServerHasLeftItOut) {
  for (const int version : {1100, 1525}) {
    play(version);
    server(event::InventoryChange{InventorySlot::Ammo, ItemData{kCoin, 60}});
    server(event::InventoryChange{InventorySlot::Left, ItemData{kSword}});
    server(event::InventoryChange{InventorySlot::Right, ItemData{kSword}});
    open(100, 5);
    server(event::UpdateImbuementTracker{{{InventorySlot::Left, {kSword}, 1, {{0, 1, 60}}}}});
    EXPECT_EQ(trade().getSellQuantity(*Item::create(kCoin)), 40) << version;
    EXPECT_EQ(trade().getSellQuantity(*Item::create(kSword)), 4) << version;
  }
}

TEST_F(NpcTradeTest, SellsAllInChunksUntilTheTradeCloses) {
  play(1525);
  // Without this feature a request holds at most 100 pieces, so 250 coins need three.
  session().setFeature(Feature::GameDoubleShopSellAmount, false);
  open(250, 3);
  trade().sellAll();
  EXPECT_EQ(sales(), "100 100 50 3 ");
  // The swords are excepted, and the first request goes out at once instead of after the first
  // interval.
  trade().sellAll(true, {kSword});
  EXPECT_EQ(sales(), "100 ");
  // The next step follows the new count of 70, not the 150 that would be left of the old one.
  server(event::PlayerGoods{0, {{{kCoin}, 70}}});
  pass(1100);
  EXPECT_EQ(sales(), "70 ");
  server(event::PlayerGoods{0, {{{kCoin}, 70}, {{kSword}, 3}}});
  // No goods message follows this sale, so the 70 coins still seem to be there. The next step goes
  // on to the swords all the same.
  trade().sellAll(true);
  EXPECT_EQ(sales(), "70 ");
  pass(1100);
  EXPECT_EQ(sales(), "3 ") << "what the trader has refused is not offered again";
  // The end of the trade also ends the delayed sale. Were it still running, 5 seconds in the new
  // trade would show requests.
  server(event::CloseNpcTrade{});
  open(250, 3);
  pass(5000);
  EXPECT_EQ(sales(), "");
}

TEST_F(NpcTradeTest, NothingIsSentForNoPieces) {
  play(1525);
  open(0, 0);
  runScript("local trade = modules.game_npctrade; trade.setTradeMode(trade.SELL); trade.executeTrade()");
  EXPECT_EQ(sent(), "");
}

TEST_F(NpcTradeTest, ATradeWithoutAGreetingIsWithNobodyKnownAndAGreetingEndsIt) {
  play(1525);
  // No talk has been announced, so there is no creature to take the name from.
  open(1, 1);
  EXPECT_EQ(trade().get("creatureName").text(), "Unknown");
  server(event::AddThing{at(101, 100), 255, creature(9, "Obi")});
  // Creature 9 is known but stands first of the two ids, and the trade goes on. With 9 in last
  // place the talk with Obi begins and the trade is over.
  server(event::NpcChatWindow{{9, 5}, {}});
  EXPECT_TRUE(trade().isTrading());
  server(event::NpcChatWindow{{5, 9}, {}});
  EXPECT_FALSE(trade().isTrading());
  EXPECT_EQ(trade().get("creatureName").text(), "Obi");
  // The message brought no buttons, so these four come from the client.
  EXPECT_EQ(trade().findWidgets(".keyword").size(), 4u);
}

TEST_F(NpcTradeTest, ASecondOfferLeavesWhatIsChosen) {
  for (const int version : {860, 1525}) {
    play(version);
    open(7, 3);
    ListView& list = openSellList();
    list.select(1);
    const std::string chosen = list.selectedKey().asText();
    // The same wares come again, which must not cost the player his selection.
    open(7, 3);
    EXPECT_EQ(list.selectedKey().asText(), chosen) << version;
  }
}

TEST_F(NpcTradeTest, InListsThatComeAnewTheSameWareIsChosenOrNone) {
  const event::NpcOffer bag{{kBag}, "bag", 0, 30, 5}, coin{{kCoin}, "coin", 0, 11, 1},
      sword{{kSword}, "sword", 0, 20, 2};
  const auto open = [](const std::vector<event::NpcOffer>& offers) {
    server(event::OpenNpcTrade{offers});
    server(event::PlayerGoods{95, {{{kBag}, 1}, {{kCoin}, 7}, {{kSword}, 3}}});
  };
  play(1525);
  // Three coins cost 3 * 11 = 33 to buy and bring 3 * 1 = 3 when sold.
  for (const auto& [tab, priceOfThree] : {std::pair{"tabBuy", "33"}, {"tabSell", "3"}}) {
    open({bag, coin, sword});
    window().find(tab).click({});
    window().find<ListView>("tradeListScroll").selectKey(1);
    runScript("modules.game_npctrade.updateAmount(3)");
    // Without the bag the coin moves up one place, so a selection kept by position would now be on
    // the sword.
    open({coin, sword});
    EXPECT_EQ(window().find("totalPrice").text(), priceOfThree);
    // The chosen coin is gone, so nothing may stay chosen in its stead.
    open({bag, sword});
    EXPECT_EQ(window().find("totalPrice").text(), "0") << tab;
    EXPECT_FALSE(tradeButton().isEnabled()) << tab;
  }
}

TEST_F(NpcTradeTest, WhatIsSoldOutKeepsItsPlace) {
  for (const int version : {860, 1525}) {
    play(version);
    open(7, 3);
    ListView& list = openSellList();
    list.select(0);
    list.select(1);
    const Value second = list.selectedKey();
    list.select(0);
    // The goods no longer list the coin in the first row. Its row stays, without a sale to make,
    // so the sword does not slip under the player's pointer.
    server(event::PlayerGoods{102, {{{kSword}, 3}}});
    EXPECT_FALSE(tradeButton().isEnabled()) << version;
    ASSERT_EQ(list.count(), 2u) << version;
    list.select(1);
    EXPECT_EQ(list.selectedKey(), second) << version;
    EXPECT_TRUE(tradeButton().isEnabled()) << version;
  }
}

TEST_F(NpcTradeTest, AnOlderTraderMayTakeTokens) {
  constexpr std::uint16_t kToken = 22118;
  play(1332);
  open(7, 3);
  Widget& backpacks = window().find("buyWithBackpack");
  // Checked before the tokens come, to see that the option has no say there: 80 and 20 for a
  // backpack would be more than the 95 at hand.
  backpacks.setChecked(true);
  server(event::OpenNpcTrade{{{{kSword}, "sword", 0, 80, 10}}, kToken, "Tavern Token"});
  pass(1);
  window().find<ListView>("itemsPanel").select(0);
  EXPECT_EQ(window().find("price").text(), "80 Tavern Token");
  EXPECT_EQ(window().find("money").text(), "95 Tavern Token");
  EXPECT_FALSE(backpacks.isShown());
  EXPECT_TRUE(tradeButton().isEnabled());
  open(7, 3);
  EXPECT_EQ(window().find("money").text(), "95 gold");
  EXPECT_TRUE(backpacks.isShown());
}

TEST_F(NpcTradeTest, APurchaseIsBoundedByMoneyAndCapacity) {
  // In the first row 50 oz hold 25 swords of 2 oz, though the money would do for 33. A backpack
  // costs 20 and holds 20 swords, so 32 swords take 960 + 40 = 1000. Stackable coins need one
  // backpack, hence 4990 * 2 + 20 = 10000. Without money the answer is still 1.
  const struct {
    std::uint16_t item;
    double weight;
    std::uint32_t price;
    std::uint64_t money;
    double capacity;
    bool ignoresCapacity, withBackpack;
    std::int64_t most;
  } cases[] = {{kSword, 2, 30, 1000, 50, false, false, 25},  {kSword, 2, 30, 1000, 50, true, false, 33},
               {kSword, 2, 30, 1000, 50, true, true, 32},    {kSword, 2, 30, 620, 50, true, true, 20},
               {kCoin, 1, 2, 10000, 400, false, false, 400}, {kCoin, 1, 2, 10000, 400, true, false, 5000},
               {kCoin, 1, 2, 10000, 400, true, true, 4990},  {kCoin, 0, 0, 0, 0, false, false, 10000},
               {kSword, 2, 30, 0, 50, false, false, 1},      {kCoin, 0.1, 1, 100, 0.3, false, false, 3}};
  for (const auto& each : cases)
    EXPECT_EQ(mostToBuy({Item::create(each.item), "", each.weight, each.price}, each.money, each.capacity,
                        each.ignoresCapacity, each.withBackpack),
              each.most);
}

}  // namespace
}  // namespace qn::game_npctrade
