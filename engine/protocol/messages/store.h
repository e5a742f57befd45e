/*
 * Holds the records for browsing the store, buying in it and looking back at purchases, with
 * requests and events in separate namespaces. An offer is known by a 32-bit id: it comes with a
 * Product or SubOffer and goes back in the requests for its description or purchase. Products are
 * nested, with their smaller offers and one picture inside, and some of their fields depend on the
 * protocol version or on another field. The DESCRIBE after a struct repeats its fields in order
 * and has to change along with it.
 */
#pragma once

#include "engine/protocol/records.h"

// The store.

namespace qn::request {

struct RequestStore {};
DESCRIBE(RequestStore)

struct RequestStoreHome {};
DESCRIBE(RequestStoreHome)

struct RequestStoreOffers {
  std::string name, filter;
  // The defaults differ, 0 and then 1, so a request that leaves both alone does not carry two
  // zeros. SearchStoreOffers has the same pair.
  std::uint8_t unused = 0, unused2 = 1;
};
DESCRIBE(RequestStoreOffers, name, filter, unused, unused2)

struct SearchStoreOffers {
  std::string search;
  std::uint8_t unused = 0, unused2 = 1;
};
DESCRIBE(SearchStoreOffers, search, unused, unused2)

struct RequestStoreOffer {
  std::uint32_t offerId = 0;
};
DESCRIBE(RequestStoreOffer, offerId)

struct RequestStorePremiumBoost {};
DESCRIBE(RequestStorePremiumBoost)

struct RequestStoreUsefulThings {
  UsefulOffer offer{};
};
DESCRIBE(RequestStoreUsefulThings, offer)

struct BuyStoreOffer {
  std::uint32_t offerId = 0;
  std::uint8_t offerType =
      0;  // 0 other, 1 name change, 2 world transfer, 3 hireling, 4 character, 5 tournament, 6 confirm
  // Being optional, it keeps a purchase without a name apart from one whose name is empty.
  std::optional<std::string> name;
};
DESCRIBE(BuyStoreOffer, offerId, offerType, name)

struct TransferCoins {
  std::string recipient;
  std::uint32_t amount = 0;
};
DESCRIBE(TransferCoins, recipient, amount)

struct RequestStoreHistory {};
DESCRIBE(RequestStoreHistory)

struct RequestStoreHistoryPage {
  std::uint16_t page = 0;
};
DESCRIBE(RequestStoreHistoryPage, page)

}  // namespace qn::request

namespace qn::event {

struct StoreButtonIndicators {};
DESCRIBE(StoreButtonIndicators)

struct CoinBalance {};
DESCRIBE(CoinBalance)

struct PurchaseDataRequest {};
DESCRIBE(PurchaseDataRequest)

struct StoreInit {
  std::string imageBaseAddress;
  std::uint16_t coinPacketSize = 0;
};
DESCRIBE(StoreInit, imageBaseAddress, coinPacketSize)

struct ParseStoreGetCoin {
  std::uint32_t coins = 0, transferableCoins = 0;
};
DESCRIBE(ParseStoreGetCoin, coins, transferableCoins)

struct StoreCategory {
  std::string name;
  // Refers to the other category by its name, as categories have no number; unset when there is no
  // parent.
  std::optional<std::string> parent;
  std::vector<std::string> icons;
  std::uint8_t state = 0;  // 0 none, 1 new, 2 sale, 3 timed
};
DESCRIBE(StoreCategory, name, parent, icons, state)

struct ParseStoreGetCategories {
  std::vector<StoreCategory> categories;
};
DESCRIBE(ParseStoreGetCategories, categories)

struct SubOffer {
  std::uint32_t id = 0, price = 0;
  std::uint16_t count = 0;
  std::uint8_t coinType = 0;
  bool disabled = false;
  // The two reasons exclude each other by version: at 1100 the text is in use, at 1310 and above
  // the number. Code that shows a reason has to handle both.
  Until<1310, std::string> reason;
  Since<1310, std::uint16_t> reasonIdDisable;
};
DESCRIBE(SubOffer, id, price, count, coinType, disabled, reason, reasonIdDisable)

struct ProductPicture {
  std::uint8_t kind = 0;  // 0 itemId, 1 itemType, 2 outfitId, 3 mountId, 4 sexId, 5 maleOutfitId, 6 icon
  // Kinds 0 to 5 share this number and kind 6 uses the text below instead: with kind 3 the value
  // is a mount's id and the icon plays no part. Set kind first, as both members depend on it, and
  // add a new kind to one of the two lists.
  For<&ProductPicture::kind, std::uint16_t, 0, 1, 2, 3, 4, 5> value;
  For<&ProductPicture::kind, std::string, 6> icon;
};
DESCRIBE(ProductPicture, kind, value, icon)

/// A reason says why it cannot be bought: below version 1310 as text, then by its place in the message's list.
struct Product {
  std::uint32_t id = 0;
  std::string name;
  std::uint32_t price = 0;
  // Since 0 stands for one, turn it into 1 before showing it or dividing a price by it.
  std::uint16_t count = 0;    // 0 for one
  std::uint8_t coinType = 0;  // 1 for transferable coins
  bool disabled = false;
  Until<1310, std::string> reason;
  // Points into disableReasons, which only ParseStoreCreateProducts carries, so the number means
  // nothing apart from that message.
  Since<1310, std::uint16_t> reasonIdDisable;
  std::string description;
  bool configurable = false;
  std::vector<SubOffer> subOffers;
  ProductPicture picture;
};
DESCRIBE(Product, id, name, price, count, coinType, disabled, reason, reasonIdDisable, description, configurable,
         subOffers, picture)

struct Banner {
  std::string image;
};
DESCRIBE(Banner, image)

struct ParseStoreCreateHome {
  std::vector<Product> offers;
  std::vector<Banner> banners;
};
DESCRIBE(ParseStoreCreateHome, offers, banners)

struct ParseStoreCreateProducts {
  std::vector<Product> offers;
  // The products above and their smaller offers refer to disableReasons by place from version 1310
  // on. Keep its order, and check a number against its size before using it.
  std::vector<std::string> menuFilter, disableReasons;
  std::uint32_t redirectId = 0;  // the offer asked for, or 0
};
DESCRIBE(ParseStoreCreateProducts, offers, menuFilter, disableReasons, redirectId)

struct ParseStoreOfferDescriptions {
  std::uint32_t offerId = 0;
  std::string text;
};
DESCRIBE(ParseStoreOfferDescriptions, offerId, text)

struct ParseStoreGetPurchaseStatus {
  std::string text;
};
DESCRIBE(ParseStoreGetPurchaseStatus, text)

struct ParseStoreError {
  std::string text;
};
DESCRIBE(ParseStoreError, text)

struct StorePurchase {
  std::uint32_t time = 0;
  std::uint8_t unread = 0;
  // Signed, unlike the prices of offers, so that an entry can lower the balance as well as raise
  // it.
  std::int32_t amount = 0;
  std::uint8_t coinType = 0;
  std::string description;
};
DESCRIBE(StorePurchase, time, unread, amount, coinType, description)

struct ParseStoreGetHistory {
  // As wide as the page in RequestStoreHistoryPage, so a page number from here fits into the next
  // request.
  std::uint16_t page = 0, pageCount = 0;
  std::vector<StorePurchase> entries;
};
DESCRIBE(ParseStoreGetHistory, page, pageCount, entries)

}  // namespace qn::event
