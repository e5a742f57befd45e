#pragma once

#include "engine/protocol/messages/store.h"
#include "practice/topic.h"

namespace qn::practice {

/// Something that the store sells, in one pack or several.
struct StoreProduct {
  struct Pack {
    std::uint32_t price = 0;
    std::uint16_t count = 0;
  };
  /// What a player has asked for.
  struct Order {
    Player& player;
    int count;
    std::string name;  // that he has typed
  };

  std::string category, name;
  event::ProductPicture picture;
  std::vector<Pack> packs;
  std::string description;
  /// All of it, or nothing and a Refusal.
  std::function<void(const Order&)> deliver;
  /// Why he cannot buy it now; empty: he can.
  std::function<std::string(Player&)> objection = {};
  bool needsTransferableCoins = false, needsName = false, isNew = false;
  std::optional<UsefulOffer> useful = {};  // another window leads here

  static event::ProductPicture item(std::uint16_t id) { return {0, id}; }
  static event::ProductPicture outfit(std::uint16_t lookType) { return {2, lookType}; }
  static event::ProductPicture mount(std::uint16_t lookType) { return {3, lookType}; }
  /// One of modules/game_store/images/64.
  static event::ProductPicture icon(const std::string& name) { return {6, {}, name + ".png"}; }
};

/// The store of newer clients: its pages, payments and history. What it sells, other topics add in their start().
class StoreOffers : public Topic {
 public:
  void add(StoreProduct product) { products_.push_back(std::move(product)); }

 private:
  using Wanted = std::function<bool(const StoreProduct&)>;

  void start() override;
  void onOpen(Player& player, const request::RequestStore&);
  void onHome(Player& player, const request::RequestStoreHome&);
  void onCategory(Player& player, const request::RequestStoreOffers& request);
  void onSearch(Player& player, const request::SearchStoreOffers& request);
  void onOffer(Player& player, const request::RequestStoreOffer& request);
  void onPremiumBoost(Player& player, const request::RequestStorePremiumBoost&);
  void onUsefulThings(Player& player, const request::RequestStoreUsefulThings& request);
  void onBuy(Player& player, const request::BuyStoreOffer& request);
  void onTransfer(Player& player, const request::TransferCoins& request);
  void onHistory(Player& player, const request::RequestStoreHistory&) { sendHistory(player, 0); }
  void onHistoryPage(Player& player, const request::RequestStoreHistoryPage& request) {
    sendHistory(player, request.page);
  }

  /// Its reason is added to the list when it is disabled.
  event::Product describe(Player& player, const StoreProduct& product, std::vector<std::string>& reasons) const;
  void sendProducts(Player& player, const Wanted& isWanted, std::uint32_t redirectId = 0) const;
  void sendHistory(Player& player, int page) const;
  /// Runs the work as one transaction, and tells him its text or its Refusal.
  void settle(Player& player, const std::function<std::string()>& work);
  /// Throws a Refusal when the account has too little.
  void book(std::int64_t account, ResourceType coins, std::int64_t amount, const std::string& text);
  std::uint32_t firstIdOf(const StoreProduct& product) const;
  /// None for a number that is no offer's.
  const StoreProduct* productWith(std::uint32_t offerId) const;

  std::vector<StoreProduct> products_;
};

}  // namespace qn::practice
