#pragma once

#include "modules/game_market/item_browser.h"
#include "modules/game_market/offer_form.h"
#include "modules/game_market/offer_list.h"
#include "modules/game_market/own_offers.h"

namespace qn::game_market {

/// The parts of the market's window, and which of them are in front. It owns their handlers and timers.
class MarketWindow : public Object {
 public:
  enum class View { Offers, Details, MyOffers, History };

  MarketWindow(Widget& window, MarketState& state);

  View view() const { return view_; }
  bool showsOwnPage() const { return view_ == View::MyOffers || view_ == View::History; }
  void setView(View view);
  /// By the id of the button that leads to, within or from the page of the own offers.
  void myOffersButton(const std::string& id);

  /// An answer of the server is complete.
  void onMarketBrowse(const event::MarketBrowse& browse);
  void onMarketDetail(const event::MarketDetail& detail);
  /// What the player has asked for: the offer may be gone, so the list comes anew.
  void onRefused();
  /// All that belongs to the selected item.
  void clearOffers();

  void showMoney();
  void showCoins(std::int64_t coins, std::int64_t transferable);
  /// The player's money, coins or stock have changed.
  void refresh();

 private:
  std::vector<Widget*> balanceLabels(std::string_view panelId) const;

  Widget &window_, &marketPage_, &ownPage_, &mainMarket_, &detailsMarket_, &currentOffers_, &offerHistory_;
  MarketState& state_;
  View view_ = View::Offers;

 public:
  OfferList sellOffers, buyOffers;
  OfferForm form;
  MarketOwnOffers ownOffers;
  MarketHistory history;
  ItemBrowser browser;
};

}  // namespace qn::game_market
