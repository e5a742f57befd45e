#pragma once

#include "engine/protocol/messages/market.h"
#include "engine/toolkit/widget.h"

// The page that describes the selected item, and says at which prices it was traded.

namespace qn::game_market {

void showDetails(Widget& detailsMarket, const event::MarketDetail& detail);
void clearDetails(Widget& detailsMarket);

}  // namespace qn::game_market
