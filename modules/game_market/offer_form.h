#pragma once

#include "modules/game_market/amount_bar.h"
#include "modules/game_market/market_state.h"

namespace qn::game_market {

/// The panel in which the player writes an offer of his own for the selected item.
class OfferForm {
 public:
  OfferForm(Object* owner, Widget& mainMarket, MarketState& state);

  void changeOfferType(MarketAction kind);
  void clear();
  /// Reads the price, and bounds the amount by it and by what the player has.
  void onPiecePriceEdit();
  void setAmount(std::int64_t amount) { bar_.setAmount(amount); }
  void createMarketOffer();
  /// The offer is made: only now is the form emptied, unless he has begun to write the next one.
  void accepted();
  void refused() { sentPrice_.reset(); }

 private:
  bool isSelling() const { return state_.currentActionType == MarketAction::Sell; }
  void showKind();
  void showFigures();
  /// Why it cannot be sent; empty when it can.
  std::string objection() const;

  Object* owner_;
  Widget& panel_;
  MarketState& state_;
  Widget& priceField_;
  AmountBar bar_;
  std::optional<std::int64_t> price_;  // none while the field is empty
  std::optional<std::int64_t> sentPrice_;
  std::int64_t chosenAmount_ = 0;  // as far as the price allows it, the bar shows this
};

/// What the price field holds after this was typed or pasted into it.
std::string priceDigits(std::string text);

}  // namespace qn::game_market
