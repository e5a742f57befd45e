#pragma once

#include "modules/game_market/offers.h"

// All that the market asks of the server and of the player's purse. Callers check amounts and prices.

namespace qn::game_market {

/// An item is browsed only when one is given.
void sendMarketAction(MarketRequest action, std::optional<Ware> ware = {});
void sendMarketLeave();
void sendMarketAcceptOffer(std::uint32_t timestamp, std::uint32_t counter, std::uint16_t amount);
void sendMarketCreateOffer(MarketAction offerType, Ware ware, std::uint16_t amount, std::uint64_t price,
                           bool anonymous);
void sendMarketCancelOffer(std::uint32_t timestamp, std::uint32_t counter);

// 0 without a player, and for what the server has not told.

std::int64_t balanceOf(ResourceType kind);
inline std::int64_t getTransferableQuendCoins() { return balanceOf(ResourceType::TransferableCoins); }
/// In the bank and carried.
inline std::int64_t getTotalMoney() {
  return balanceOf(ResourceType::BankBalance) + balanceOf(ResourceType::GoldEquipped);
}

}  // namespace qn::game_market
