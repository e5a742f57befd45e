#pragma once

#include <set>

#include "engine/toolkit/library/list_view.h"
#include "modules/game_market/offers.h"

namespace qn::game_market {

/// One side of the player's own offers, present or past, under a heading that counts them.
class OwnList {
 public:
  OwnList(Widget& panel, MarketAction side);

  ListView& list() const { return list_; }
  const Offers& offers() const { return offers_; }
  void show(Offers offers, bool isUpdate = false);
  /// Until the next ones come.
  void clear();

 private:
  const MarketAction side_;
  ListView& list_;
  Widget& heading_;
  Offers offers_;
};

/// The player's past offers, and what became of them.
class MarketHistory {
 public:
  explicit MarketHistory(Widget& panel) : buy_(panel, MarketAction::Buy), sell_(panel, MarketAction::Sell) {}

  void onParseMarketHistory(Reply reply) {
    buy_.show(std::move(reply.buy));
    sell_.show(std::move(reply.sell));
  }

 private:
  OwnList buy_, sell_;
};

/// The player's present offers, which he can cancel.
class MarketOwnOffers {
 public:
  MarketOwnOffers(Object* owner, Widget& panel);

  /// All of them, or the one that was cancelled.
  void onParseMyOffers(Reply reply);
  void clear();
  /// Asks for all of them. Those that are shown stay until then.
  void askAnew();
  /// The selected one of a side.
  void cancelMarketOffer(bool selling);

 private:
  Widget& cancelButton(bool selling) const { return panel_.find(selling ? "sellCancelOffer" : "buyCancelOffer"); }
  /// None when it has ended.
  const Offer* selected(bool selling) const;
  void showButtons();
  void merge(OwnList& side, Offers arrived);

  Widget& panel_;
  OwnList buy_, sell_;
  std::set<std::int64_t> cancelling_;  // the keys of those whose end he has asked for
  bool awaitsAll_ = false;
};

}  // namespace qn::game_market
