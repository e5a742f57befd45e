#pragma once

#include <unordered_map>

#include "engine/protocol/messages/market.h"
#include "modules/gamelib/market_terms.h"
#include "rules/market_rules.h"

// Offers, and how many pieces of them a player can trade.

namespace qn::game_market {

/// What is traded: an item type at a tier.
struct Ware {
  std::uint16_t itemId = 0;
  std::uint8_t tier = 0;

  bool isCoin() const { return itemId == kCoinItem; }
  friend bool operator==(const Ware&, const Ware&) = default;
};

struct Offer {
  std::uint32_t timestamp = 0, counter = 0;  // together they name it
  MarketAction action{};
  std::uint16_t itemId = 0;
  std::uint16_t amount = 0;  // 0: it has ended since it was listed
  std::uint64_t price = 0;   // of one piece
  std::string holder;
  std::uint8_t state = 0;
  std::uint8_t itemTier = 0;

  std::int64_t key() const { return static_cast<std::int64_t>(std::uint64_t{timestamp} << 32 | counter); }
  /// What so many pieces cost. No price of a server makes it overflow.
  std::int64_t total(std::int64_t pieces) const;
};
DESCRIBE(Offer, timestamp, counter, action, itemId, amount, price, holder, state, itemTier)

using Offers = std::vector<Offer>;

/// The offers of one answer of the server.
struct Reply {
  Offers buy, sell;
  bool isEmpty() const { return buy.empty() && sell.empty(); }
};

/// A lone record replaces its offer in the list. Anything else changes nothing. What has ended keeps its place, so that
/// no other offer moves under the mouse of a player who goes on trading.
void applyUpdate(Offers& list, const Offers& arrived);

/// What the depot held when the market was entered.
class Stock {
 public:
  struct Entry {
    std::uint16_t itemId = 0;
    std::optional<std::uint8_t> tier;  // none: it counts for every tier
    std::uint32_t count = 0;
  };
  Stock() = default;
  explicit Stock(const std::vector<Entry>& entries);
  /// The highest of its entries; none for what the server has not listed.
  std::optional<std::int64_t> countOf(Ware ware) const;

 private:
  std::unordered_map<std::uint16_t, std::vector<Entry>> entries_;
};

/// The amounts that a bar offers; none when `most` is 0.
struct AmountRange {
  std::int64_t least = 0, most = 0, step = 1;
  friend bool operator==(const AmountRange&, const AmountRange&) = default;
};
/// From one piece, or one lot of coins, up to so many.
AmountRange amountsUpTo(Ware ware, std::int64_t most);
/// How many pieces that money pays for.
std::int64_t affordable(std::int64_t money, std::uint64_t price);
/// For a new offer. `pieces` is what he could pay for, or has to sell.
AmountRange amountsToOffer(Ware ware, bool isStackable, std::int64_t price, std::int64_t pieces);
/// Whether its worth is more than scripts and servers count exactly.
bool isTooLarge(std::int64_t price, std::int64_t amount);
/// A notch of the wheel on a bar that goes so far.
std::int64_t getCoinStepValue(std::int64_t amount);

}  // namespace qn::game_market
