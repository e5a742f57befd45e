/*
 * Turns the records of the server's store messages into the forms the module works with: a
 * product's offers, a two-level category tree and a table of constants for scripts. The functions
 * keep nothing between calls and return fresh values. The tree takes three passes, main
 * categories, sub-categories, then sorting, and each relies on the one before.
 */
#include "modules/game_store/offers.h"

#include <algorithm>

namespace qn::game_store {
namespace {

// A name's position is its rank on screen. A name that is not listed gets the end of the array, so
// it ranks after these eight.
constexpr std::string_view kOrder[] = {"Home",   "Premium Time", "Consumables", "Cosmetics",
                                       "Houses", "Boosts",       "Extras",      "Tournament"};

// Only the first icon is kept. A record without icons gets an empty path, which stands for no
// picture.
Category categoryOf(const event::StoreCategory& record) {
  return {record.name, record.icons.empty() ? "" : record.icons.front()};
}

}  // namespace

std::vector<Offer> offersOf(const Product& product) {
  if (!product.subOffers.empty()) return product.subOffers;
  return {{product.id, product.price, product.count, product.coinType, product.disabled, product.reason,
           product.reasonIdDisable}};
}

std::vector<Category> categoryTree(const std::vector<event::StoreCategory>& records, bool withHome) {
  std::vector<Category> tree;
  if (withHome) tree.push_back({kHome, kHomeIcon});
  const auto named = [&](const std::string& name) { return std::ranges::find(tree, name, &Category::name); };
  for (const event::StoreCategory& record : records) {
    // Sub-categories wait for the second loop, so a parent may come later in the list than its
    // children.
    if (record.parent) continue;
    // A repeated name replaces the earlier entry but keeps its place, so a "Home" from the server
    // takes over the entry made above instead of standing beside it.
    if (const auto earlier = named(record.name); earlier != tree.end())
      *earlier = categoryOf(record);
    else
      tree.push_back(categoryOf(record));
  }
  // The tree no longer grows here, so the iterators stay valid. A sub-category whose parent is
  // unknown is dropped.
  for (const event::StoreCategory& record : records)
    if (const auto parent = record.parent ? named(*record.parent) : tree.end(); parent != tree.end())
      parent->subCategories.push_back(categoryOf(record));
  // Being stable, the sort leaves unlisted categories, which share one rank, in the order in which
  // the server sent them.
  std::ranges::stable_sort(tree, {}, [](const Category& each) { return std::ranges::find(kOrder, each.name); });
  return tree;
}

Record constantsForScripts(const std::string& coinsAddress) {
  // Each name gets the number of names before it: "Coin" becomes 0 and "Transferable" 1. The lists
  // must therefore keep the order of the enums in offers.h.
  const auto numbered = [](std::initializer_list<const char*> names) {
    Record numbers;
    for (const char* name : names) numbers.set(name, numbers.size());
    return numbers;
  };
  return {
      {"website", Record{{"WEBSITE_GETCOINS", coinsAddress}}},
      {"CoinType", numbered({"Coin", "Transferable"})},
      {"ClientOfferTypes",
       numbered({"CLIENT_STORE_OFFER_OTHER", "CLIENT_STORE_OFFER_NAMECHANGE", "CLIENT_STORE_OFFER_WORLD_TRANSFER",
                 "CLIENT_STORE_OFFER_HIRELING", "CLIENT_STORE_OFFER_CHARACTER", "CLIENT_STORE_OFFER_TOURNAMENT",
                 "CLIENT_STORE_OFFER_CONFIRM"})},
      {"States", numbered({"STATE_NONE", "STATE_NEW", "STATE_SALE", "STATE_TIMED"})},
      {"SendingPackets", Record{{"S_CoinBalance", 0xDF},
                                {"S_StoreError", 0xE0},
                                {"S_RequestPurchaseData", 0xE1},
                                {"S_CoinBalanceUpdating", 0xF2},
                                {"S_OpenStore", 0xFB},
                                {"S_StoreOffers", 0xFC},
                                {"S_OpenTransactionHistory", 0xFD},
                                {"S_CompletePurchase", 0xFE}}},
      {"RecivedPackets", Record{{"C_StoreEvent", 0xE9},
                                {"C_TransferCoins", 0xEF},
                                {"C_ParseHirelingName", 0xEC},
                                {"C_OpenStore", 0xFA},
                                {"C_RequestStoreOffers", 0xFB},
                                {"C_BuyStoreOffer", 0xFC},
                                {"C_OpenTransactionHistory", 0xFD},
                                {"C_RequestTransactionHistory", 0xFE}}},
  };
}

}  // namespace qn::game_store
