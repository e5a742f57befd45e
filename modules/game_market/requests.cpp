/*
 * Packs the market's requests into messages for the session, and reads balances from the local
 * player. The senders keep no state and report nothing back.
 */
#include "modules/game_market/requests.h"

#include "engine/game/session.h"

namespace qn::game_market {

void sendMarketAction(MarketRequest action, std::optional<Ware> ware) {
  const auto kind = static_cast<std::uint16_t>(action);
  // The player's own lists need only the kind, an item also its id and tier. BrowseItem without a
  // ware sends nothing.
  if (action == MarketRequest::MyHistory || action == MarketRequest::MyOffers)
    session().send(request::BrowseMarket{kind});
  else if (action == MarketRequest::BrowseItem && ware)
    session().send(request::BrowseMarket{kind, ware->itemId, ware->tier});
}

void sendMarketLeave() { session().send(request::LeaveMarket{}); }

void sendMarketAcceptOffer(std::uint32_t timestamp, std::uint32_t counter, std::uint16_t amount) {
  session().send(request::AcceptMarketOffer{timestamp, counter, amount});
}

void sendMarketCreateOffer(MarketAction offerType, Ware ware, std::uint16_t amount, std::uint64_t price,
                           bool anonymous) {
  session().send(request::CreateMarketOffer{static_cast<std::uint8_t>(offerType), ware.itemId, ware.tier, amount, price,
                                            anonymous});
}

void sendMarketCancelOffer(std::uint32_t timestamp, std::uint32_t counter) {
  session().send(request::CancelMarketOffer{timestamp, counter});
}

std::int64_t balanceOf(ResourceType kind) {
  constexpr std::uint64_t kMost = std::uint64_t{1} << 61;  // so that sums of them fit
  const LocalPlayer* player = session().localPlayer();
  // Two balances at the cap make 2^62, which still fits. The cap comes before the cast, as a
  // larger unsigned value could turn negative.
  return player ? static_cast<std::int64_t>(std::min(player->resourceBalance(kind).value_or(0), kMost)) : 0;
}

}  // namespace qn::game_market
