/*
 * Holds the records for two kinds of trade: buying from and selling to an NPC, and exchanging
 * items with another player. The NPC part goes from a chat window with buttons to a list of
 * offers, with the player's money and sellable items in a message of their own. The exchange
 * between players has one event for each side's items. Closing an NPC trade exists as request and
 * as event under one name, told apart by the namespace alone.
 */
#pragma once

#include "engine/protocol/records.h"

// Trade with NPCs and with other players.

namespace qn::request {

struct BuyFromNpc {
  Goods item;
  // Buying is limited to 65535 pieces by this type, while SellToNpc takes 32 bits; cap a larger
  // amount before storing it here, or it wraps around.
  std::uint16_t amount = 0;
  bool ignoreCapacity = false, withBackpack = false;
};
DESCRIBE(BuyFromNpc, item, amount, ignoreCapacity, withBackpack)

struct SellToNpc {
  Goods item;
  std::uint32_t amount = 0;
  bool ignoreEquipped = false;
};
DESCRIBE(SellToNpc, item, amount, ignoreEquipped)

struct InspectNpcItem {
  Goods item;
};
DESCRIBE(InspectNpcItem, item)

struct CloseNpcTrade {};
DESCRIBE(CloseNpcTrade)

struct OfferTrade {
  ThingRef item;
  std::uint32_t creature = 0;
};
DESCRIBE(OfferTrade, item, creature)

struct InspectTradeItem {
  // Says which side's items the index counts in; the index alone would fit both.
  bool counterOffer = false;
  std::uint8_t index = 0;
};
DESCRIBE(InspectTradeItem, counterOffer, index)

struct AcceptTrade {};
DESCRIBE(AcceptTrade)

struct RejectTrade {};
DESCRIBE(RejectTrade)

}  // namespace qn::request

namespace qn::event {

struct NpcButton {
  std::uint8_t id = 0;  // says its picture
  std::string text;
};
DESCRIBE(NpcButton, id, text)

struct NpcChatWindow {
  std::vector<std::uint32_t> npcIds;  // oldest first
  std::vector<NpcButton> buttons;
};
DESCRIBE(NpcChatWindow, npcIds, buttons)

struct NpcChatWindowClosed {};
DESCRIBE(NpcChatWindowClosed)

struct NpcOffer {
  ItemData item;
  std::string name;
  // For example, 1250 is 12.5 ounces.
  std::uint32_t weight = 0;     // hundredths of an ounce
  // Both prices are seen from the player: with a buyPrice of 0 and a sellPrice of 50, the item can
  // be sold to the NPC but not bought.
  std::uint32_t buyPrice = 0;   // 0 when not sold
  std::uint32_t sellPrice = 0;  // 0 when not bought
};
DESCRIBE(NpcOffer, item, name, weight, buyPrice, sellPrice)

struct OpenNpcTrade {
  std::vector<NpcOffer> rows;
  // The number and the name of the currency are optional independently of each other, so check
  // each before use.
  std::optional<std::uint16_t> currencyId;
  std::optional<std::string> currencyName;
};
DESCRIBE(OpenNpcTrade, rows, currencyId, currencyName)

struct SellableItem {
  ItemData item;
  std::uint32_t count = 0;
};
DESCRIBE(SellableItem, item, count)

struct PlayerGoods {
  std::uint64_t money = 0;
  std::vector<SellableItem> rows;
};
DESCRIBE(PlayerGoods, money, rows)

struct CloseNpcTrade {};
DESCRIBE(CloseNpcTrade)

struct GameOwnTrade {
  OneLine name;
  std::vector<ItemData> items;
};
DESCRIBE(GameOwnTrade, name, items)

struct GameCounterTrade {
  OneLine name;
  std::vector<ItemData> items;
};
DESCRIBE(GameCounterTrade, name, items)

struct GameCloseTrade {};
DESCRIBE(GameCloseTrade)

}  // namespace qn::event
