#pragma once

#include <functional>

#include "modules/game_market/catalogue.h"
#include "modules/game_market/requests.h"
#include "modules/modulelib/payments.h"

namespace qn::game_market {

/// What the parts of the window share.
struct MarketState {
  // These outlast the window and the game.
  Catalogue catalogue;
  Filters sortButtons;
  MarketAction currentActionType = MarketAction::Sell;  // each visit begins with it
  /// Tells the player why nothing was sent; the text is translated.
  std::function<void(const std::string&)> refuse;

  /// These end with the game.
  struct Visit {
    Stock depotLockerItems;
    std::optional<Ware> selected;  // in the item list
    std::optional<Ware> listed;    // whose offers are shown: an answer for the same one only updates them
    Reply browsed, history, own;   // what has come of the answer that is arriving
    /// Transferable ones, when it was the store that last told of them.
    std::optional<std::int64_t> storeCoins;
  } visit;

  std::int64_t coins() const { return visit.storeCoins.value_or(getTransferableQuendCoins()); }
  std::int64_t getDepotItemCount(Ware ware) const {
    return visit.depotLockerItems.countOf(ware).value_or(ware.isCoin() ? coins() : 0);
  }
  /// How many he can sell.
  std::int64_t available(Ware ware) const { return ware.isCoin() ? coins() : getDepotItemCount(ware); }

  /// Asks for all offers of the selected item, if there is one.
  void browse() {
    visit.listed.reset();
    visit.browsed = {};
    sendMarketAction(MarketRequest::BrowseItem, visit.selected);
  }
};

}  // namespace qn::game_market
