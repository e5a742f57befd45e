#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_shop/catalogue.h"

namespace qn::game_shop {

/// Of the account.
struct Balances {
  static constexpr std::int64_t kNoSecondCurrency = -1;
  std::int64_t points = 0, secondPoints = kNoSecondCurrency;

  bool hasSecondCurrency() const { return secondPoints != kNoSecondCurrency; }
  bool cover(const Offer& offer) const { return offer.price <= (offer.isSecondPrice ? secondPoints : points); }
};

void fillOfferRow(Widget& row, const OfferRow& offer);
/// All but the description, which the server sends later.
void fillDetails(Widget& details, const OfferRow& offer, const Balances& balances);
void fillHistoryRow(Widget& row, const HistoryEntry& entry);

}  // namespace qn::game_shop
