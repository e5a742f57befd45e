#pragma once

#include <map>

#include "engine/game/thing.h"
#include "engine/protocol/messages/trade.h"

namespace qn::event {
struct TrackedItem;
}

// What is offered, what the player has of it, and how much of it can be traded: the same in both windows.

namespace qn::game_npctrade {

enum TradeMode { Buy = 1, Sell = 2 };

/// An item that the NPC sells, or one that he buys.
struct TradeEntry {
  Ref<Item> ptr;
  std::string name;
  double weight = 0;         // ounces
  std::uint32_t price = 0;   // of one
  std::optional<int> count;  // 1 in the NPC window's lists
};
DESCRIBE(TradeEntry, ptr, name, weight, price, count)

/// Whatever it costs.
bool isSameWare(const TradeEntry& a, const TradeEntry& b);

struct TradeLists {
  TradeLists() = default;
  TradeLists(const std::vector<event::NpcOffer>& rows, bool withCounts);
  const std::vector<TradeEntry>& of(TradeMode mode) const { return mode == Buy ? buy : sell; }
  /// The first entry for this item in the sell list, else in the buy list; or none.
  const TradeEntry* find(const Item& item) const;
  /// In the same order.
  bool hasSameGoods(const TradeLists& other) const;

  std::vector<TradeEntry> buy, sell;
};

/// The player's money and what he has of the things that the NPC buys, as the server last told them.
class PlayerGoods {
 public:
  /// The legacy window does not tell one liquid from another.
  void set(const event::PlayerGoods& goods, bool byLiquid);
  void setImbued(const std::vector<event::TrackedItem>& worn);
  void forgetImbued() { imbued_.clear(); }

  const std::optional<std::uint64_t>& money() const { return money_; }
  std::vector<std::uint16_t> ids() const;
  /// Worn pieces with an active imbuement, which the server leaves out of the goods.
  std::int64_t imbuedCount(std::uint16_t id) const;
  std::int64_t sellQuantity(const Item& item, bool ignoreEquipped) const;

 private:
  using Kind = std::pair<std::uint16_t, int>;
  Kind kindOf(const Item& item) const;

  std::optional<std::uint64_t> money_;
  std::map<Kind, std::int64_t> counts_;
  std::map<std::uint16_t, std::int64_t> imbued_;
  bool isByLiquid_ = false;
};

/// What the server has told of the trade at hand.
struct TradeState {
  TradeLists lists;
  PlayerGoods goods;
};

inline constexpr std::uint16_t kDefaultCurrencyId = 3031;  // gold coins
inline constexpr std::int64_t kMaxAmountNormal = 100, kMaxAmountStackable = 10'000;

/// How many pieces of this price or weight fit into the supply; unlimited when `each` is 0.
std::int64_t piecesWithin(double supply, double each);
/// Of one purchase in the NPC window: never less than 1, since the server decides.
std::int64_t mostToBuy(const TradeEntry& entry, std::uint64_t money, double freeCapacity, bool ignoreCapacity,
                       bool withBackpack);
/// Of one request.
std::int64_t mostToSell();
double freeCapacity();
/// "2.50".
std::string weightText(double ounces);

enum class SortKey { Name, Price, Weight };
/// The positions of the entries by their names, whatever the case.
std::vector<std::size_t> orderByName(const std::vector<TradeEntry>& entries);
/// Sorts positions that stand in that order. To buy, the cheapest or lightest comes first. To sell, which is when there
/// are quantities, the largest stock does, and of equal ones the dearest or heaviest.
void sortTradeItems(std::vector<std::size_t>& order, const std::vector<TradeEntry>& entries, SortKey key,
                    const std::vector<std::int64_t>& quantities);

// Requests

request::BuyFromNpc purchaseOf(const Item& item, std::int64_t amount, bool ignoreCapacity, bool withBackpack);
request::SellToNpc saleOf(const Item& item, std::int64_t amount, bool ignoreEquipped);
void look(const Item& item);

}  // namespace qn::game_npctrade
