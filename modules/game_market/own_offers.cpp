/*
 * Shows the player's buy and sell offers and keeps them in step with the server's replies.
 * onParseMyOffers either replaces both lists or hands each side to merge; OwnList::show then fills
 * the rows and counts the offers that still run. Cancelling notes the offer's key in cancelling_,
 * by which merge later knows a lone record as an ended offer. From there on an amount of 0 marks
 * it: dimmed, not counted, and not to be cancelled again.
 */
#include "modules/game_market/own_offers.h"

#include "engine/base/translate.h"
#include "engine/things/thing_types.h"
#include "modules/game_market/offer_list.h"
#include "modules/game_market/requests.h"
#include "modules/game_market/wording.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_market {
namespace {

void fillRow(Widget& row, const Offer& offer) {
  const auto showPrice = [&](const char* id, std::int64_t gold) {
    // 1500 is shown as 1.5K and 1,500 goes along as the exact text, which is left empty where it
    // would only say the same.
    const std::string exact = convertGold(gold), shown = groupThousands(convertLongGold(static_cast<double>(gold)));
    setCell(row, id, shown, shown == exact ? "" : exact);
  };
  const ThingType* type = ThingTypes::the().thingType(offer.itemId);
  const std::string name = type ? marketNameOf(*type) : "";
  setCell(row, "name", offer.itemTier > 0 ? name + tr(" (Tier %d)", offer.itemTier) : name);
  setCell(row, "amount", groupThousands(offer.amount));
  showPrice("piecePrice", offer.total(1));
  showPrice("totalPrice", offer.total(offer.amount));
  setCell(row, "endAt", offerTime(offer.timestamp));
  if (row.childById("status")) setCell(row, "status", stateText(offer.state));
  dimRow(row, offer.amount == 0);
}

}  // namespace

OwnList::OwnList(Widget& panel, MarketAction side)
    : side_(side),
      list_(panel.find<ListView>(side == MarketAction::Sell ? "sellOffersList" : "buyOffersList")),
      heading_(panel.find(side == MarketAction::Sell ? "sellOffersLabel" : "buyOffersLabel")) {
  clear();
}

void OwnList::clear() {
  show({});
  // After show, so that the list does not claim to be empty before an answer has come.
  list_.find("empty").hide();
}

void OwnList::show(Offers offers, bool isUpdate) {
  offers_ = std::move(offers);
  showOffers(list_, offers_, isUpdate, fillRow);
  const auto count = std::ranges::count_if(offers_, [](const Offer& offer) { return offer.amount > 0; });
  heading_.setText(side_ == MarketAction::Sell ? tr("Sell Offers (%d):", count) : tr("Buy Offers (%d):", count));
}

MarketOwnOffers::MarketOwnOffers(Object* owner, Widget& panel)
    : panel_(panel), buy_(panel, MarketAction::Buy), sell_(panel, MarketAction::Sell) {
  connect(owner, payments().changed, [this] { showButtons(); });
  for (const bool selling : {false, true}) {
    connect(owner, cancelButton(selling).clicked, [this, selling] { cancelMarketOffer(selling); });
    connect(owner, (selling ? sell_ : buy_).list().selectionChanged, [this] { showButtons(); });
  }
}

void MarketOwnOffers::showButtons() {
  for (const bool selling : {false, true}) cancelButton(selling).setEnabled(selected(selling) && !payments().isOpen());
}

const Offer* MarketOwnOffers::selected(bool selling) const {
  const Offer* offer = (selling ? sell_ : buy_).list().selected<Offer>();
  return offer && offer->amount > 0 ? offer : nullptr;
}

void MarketOwnOffers::onParseMyOffers(Reply reply) {
  // The flag is read and lowered first, so an empty reply uses it up too. Such a reply names no
  // offer to merge, so it empties both lists.
  if (std::exchange(awaitsAll_, false) || reply.isEmpty()) {
    cancelling_.clear();
    buy_.show(std::move(reply.buy), true);
    sell_.show(std::move(reply.sell), true);
  } else {
    merge(buy_, std::move(reply.buy));
    merge(sell_, std::move(reply.sell));
  }
  showButtons();
}

void MarketOwnOffers::merge(OwnList& side, Offers arrived) {
  // A reply may concern one side only; the other keeps its offers.
  if (arrived.empty()) return;
  Offer& first = arrived.front();
  // A lone offer is the whole list, unless something says that it has ended.
  const bool hasEnded =
      arrived.size() == 1 && (cancelling_.erase(first.key()) > 0 || first.amount == 0 || first.state != 0);
  if (!hasEnded) return side.show(std::move(arrived));
  // The record may still carry its old amount. With 0 it counts as ended, and applyUpdate leaves
  // it at its place in the copied list.
  first.amount = 0;
  Offers offers = side.offers();
  applyUpdate(offers, arrived);
  side.show(std::move(offers), true);
}

void MarketOwnOffers::askAnew() {
  awaitsAll_ = true;
  sendMarketAction(MarketRequest::MyOffers);
}

void MarketOwnOffers::clear() {
  awaitsAll_ = false;
  cancelling_.clear();
  buy_.clear();
  sell_.clear();
}

void MarketOwnOffers::cancelMarketOffer(bool selling) {
  const Offer* offer = selected(selling);
  // The key is noted only once the request is sent: otherwise merge could take a later lone offer
  // for an ended one.
  if (offer && payments().send(request::CancelMarketOffer{offer->timestamp, offer->counter}))
    cancelling_.insert(offer->key());
}

}  // namespace qn::game_market
