#pragma once

#include "engine/toolkit/library/list_view.h"
#include "modules/game_market/amount_bar.h"
#include "modules/game_market/market_state.h"

namespace qn::game_market {

/// The offers to sell the selected item, or those to buy it, with the controls that accept one.
class OfferList {
 public:
  OfferList(Object* owner, Widget& mainMarket, MarketAction side, MarketState& state);

  /// All of them, or an update of those that it shows.
  void show(Offers arrived, bool isUpdate);
  /// Until the next ones come.
  void clear();
  /// The player's money or stock has changed.
  void refresh();

  void setAmount(std::int64_t amount) { bar_.setAmount(amount); }
  void accept();

 private:
  /// How many pieces he could trade at this offer's price.
  std::int64_t means(const Offer& offer) const;
  void fillRow(Widget& row, const Offer& offer) const;
  void updateRange();
  void showAmount();

  Weak<Object> owner_;  // a list that a script has moved elsewhere may outlive it
  const MarketAction side_;
  MarketState& state_;
  ListView& list_;
  AmountBar bar_;
  Widget &amountLabel_, &totalLabel_, &acceptButton_;
  Offers offers_;
};

/// The selected offer stays selected, and when it is gone none takes its place: the next click must not deal with
/// somebody else. Without a selection, a list that is no update begins with its first offer.
void showOffers(ListView& list, const Offers& offers, bool isUpdate, std::function<void(Widget&, const Offer&)> fill);

/// Sets the text of a row's cell, and gives it that tooltip or none.
void setCell(Widget& row, std::string_view id, std::string text, const std::string& tooltip = {});
/// For an offer that has ended, or that he cannot accept.
void dimRow(Widget& row, bool on);

}  // namespace qn::game_market
