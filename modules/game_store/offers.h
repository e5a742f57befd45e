#pragma once

#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/store.h"

namespace qn::game_store {

using event::Product;
using Offer = event::SubOffer;

enum CoinType : std::uint8_t { Coin, Transferable };
enum ClientOfferType : std::uint8_t {
  CLIENT_STORE_OFFER_OTHER,
  CLIENT_STORE_OFFER_NAMECHANGE,
  CLIENT_STORE_OFFER_WORLD_TRANSFER,
  CLIENT_STORE_OFFER_HIRELING,
  CLIENT_STORE_OFFER_CHARACTER,
  CLIENT_STORE_OFFER_TOURNAMENT,
  CLIENT_STORE_OFFER_CONFIRM,
};

struct Coins {
  std::uint64_t ordinary = 0, transferable = 0;

  bool cover(const Offer& offer) const {
    return offer.price <= (offer.coinType == Transferable ? transferable : ordinary + transferable);
  }
  friend bool operator==(const Coins&, const Coins&) = default;
};

/// Its sub-offers, or itself as the only one.
std::vector<Offer> offersOf(const Product& product);

/// Coins are given away in lots of this many.
inline constexpr std::int64_t kTransferStep = 25;
inline std::int64_t nearestLot(std::int64_t amount) {
  return (amount + kTransferStep / 2) / kTransferStep * kTransferStep;
}

struct Category {
  std::string name, icon;
  std::vector<Category> subCategories = {};
};
inline constexpr const char *kHome = N_("Home"), *kHomeIcon = "icon-store-home.png";

/// The two levels of the server's flat list, in the order in which they are shown.
std::vector<Category> categoryTree(const std::vector<event::StoreCategory>& records, bool withHome);

/// What scripts see as `GameStore`.
Record constantsForScripts(const std::string& coinsAddress);

}  // namespace qn::game_store
