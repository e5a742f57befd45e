/*
 * Carries browsing, creating, accepting and cancelling of market offers. MarketEnter opens with
 * the depot and balance; after a BrowseMarket the offers come one at a time as MarketReadOffer,
 * and MarketBrowse closes the series. A receiver therefore has to gather offers until that last
 * event before it shows a complete list. An offer is identified by timestamp and counter together,
 * and accepting or cancelling sends both back.
 */
#pragma once

#include "engine/protocol/records.h"

// The market.

namespace qn::request {

struct LeaveMarket {};
DESCRIBE(LeaveMarket)

/// Kind 1 is the own history, 2 the own offers, 3 one item.
struct BrowseMarket {
  // The item matters for kind 3; kinds 1 and 2 concern the player's own records.
  std::uint16_t kind = 0, itemId = 0;
  std::uint8_t tier = 0;
};
DESCRIBE(BrowseMarket, kind, itemId, tier)

struct AcceptMarketOffer {
  // Copy both from the MarketReadOffer; a timestamp alone may be shared by several offers.
  std::uint32_t timestamp = 0, counter = 0;
  std::uint16_t amount = 0;
};
DESCRIBE(AcceptMarketOffer, timestamp, counter, amount)

struct CreateMarketOffer {
  // Same coding as MarketReadOffer::action.
  std::uint8_t type = 0;  // 0 buy, 1 sell
  std::uint16_t itemId = 0;
  std::uint8_t tier = 0;
  std::uint16_t amount = 0;
  std::uint64_t price = 0;
  std::uint8_t anonymous = 0;
};
DESCRIBE(CreateMarketOffer, type, itemId, tier, amount, price, anonymous)

struct CancelMarketOffer {
  std::uint32_t timestamp = 0, counter = 0;
};
DESCRIBE(CancelMarketOffer, timestamp, counter)

}  // namespace qn::request

namespace qn::event {

struct DepotItem {
  std::uint16_t itemId = 0;
  // Present only with Feature::GameThingUpgradeClassification.
  When<Feature::GameThingUpgradeClassification, std::uint8_t> tier;
  std::uint32_t count = 0;
};
DESCRIBE(DepotItem, itemId, tier, count)

struct MarketEnter {
  std::vector<DepotItem> depot;
  std::uint16_t offerCount = 0;
  std::uint64_t balance = 0;
  Vocation vocation{};
};
DESCRIBE(MarketEnter, depot, offerCount, balance, vocation)

struct MarketLeave {};
DESCRIBE(MarketLeave)

/// One offer; onMarketBrowse ends them.
struct MarketReadOffer {
  std::uint8_t action = 0;   // 0 buy, 1 sell
  std::uint16_t amount = 0;  // 0 when gone
  std::uint32_t counter = 0;
  std::uint16_t itemId = 0;
  OneLine playerName;
  std::uint64_t price = 0;
  // Accepted has two values, so a test for 3 alone misses offers marked 255.
  std::uint8_t state = 0;  // 0 active, 1 cancelled, 2 expired, 3 or 255 accepted
  std::uint32_t timestamp = 0;
  // Agrees with BrowseMarket::kind for 1 and 2, but not for a single item, where kind is 3.
  std::uint8_t var = 0;  // 1 history, 2 own offers, else an item's
  std::uint8_t itemTier = 0;
};
DESCRIBE(MarketReadOffer, action, amount, counter, itemId, playerName, price, state, timestamp, var, itemTier)

struct MarketBrowse {
  std::uint16_t kind = 0, itemId = 0;
  std::uint8_t tier = 0;
};
DESCRIBE(MarketBrowse, kind, itemId, tier)

struct MarketStatistics {
  // An average is totalPrice / transactions, so 900 over 3 gives 300; transactions can be 0 and
  // must be checked before dividing.
  std::uint32_t unused = 0, unused2 = 0, transactions = 0;
  std::uint64_t totalPrice = 0, highest = 0, lowest = 0;
};
DESCRIBE(MarketStatistics, unused, unused2, transactions, totalPrice, highest, lowest)

struct MarketDetail {
  std::uint16_t itemId = 0;
  Ordered<std::uint8_t, std::string> details;
  std::vector<MarketStatistics> purchase, sale;
  std::uint8_t tier = 0;
};
DESCRIBE(MarketDetail, itemId, details, purchase, sale, tier)

}  // namespace qn::event
