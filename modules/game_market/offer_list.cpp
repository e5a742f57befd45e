/*
 * Shows the sell or the buy offers of the selected item and accepts one of them. Offers come in
 * through show(), which replaces the list or updates a single entry; the selected offer and the
 * player's means then set the bar's range. showAmount() writes amount and total and decides
 * whether the button can be pressed. The two sides differ in their widget ids, in means() and in
 * the check for an own offer.
 */
#include "modules/game_market/offer_list.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "modules/game_market/wording.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_market {
namespace {

struct Ids {
  const char *list, *bar, *amount, *total, *accept;
};
constexpr Ids kBuy{"buyOffersList", "amountBuyScrollBar", "amountBuy", "totalSellValue", "buyAcceptButton"};
constexpr Ids kSell{"sellOffersList", "amountSellScrollBar", "amountSell", "totalValue", "sellAcceptButton"};
const Ids& idsOf(MarketAction side) { return side == MarketAction::Sell ? kSell : kBuy; }

constexpr std::int64_t kLongestWholePrice = 99'999'999;  // that its cell shows for sure

}  // namespace

void setCell(Widget& row, std::string_view id, std::string text, const std::string& tooltip) {
  Widget& cell = row.find(id);
  cell.setText(std::move(text));
  cell.setTooltip(tooltip.empty() ? Value() : Value(tooltip));
}

void dimRow(Widget& row, bool on) {
  for (const char* id : {"name", "amount", "piecePrice", "totalPrice", "endAt"}) row.find(id).setOn(on);
}

void showOffers(ListView& list, const Offers& offers, bool isUpdate, std::function<void(Widget&, const Offer&)> fill) {
  // Read before setItems, which may change the selection: a chosen offer that has gone must not
  // look like a list without a choice.
  const bool beginsAnew = !isUpdate && !list.selectedIndex();
  list.setItems(offers, &Offer::key, std::move(fill));
  if (beginsAnew) list.select(0);
  list.find("empty").setVisible(offers.empty());
}

OfferList::OfferList(Object* owner, Widget& mainMarket, MarketAction side, MarketState& state)
    : owner_(owner),
      side_(side),
      state_(state),
      list_(mainMarket.find<ListView>(idsOf(side).list)),
      bar_(mainMarket.find<ScrollBar>(idsOf(side).bar)),
      amountLabel_(mainMarket.find(idsOf(side).amount)),
      totalLabel_(mainMarket.find(idsOf(side).total)),
      acceptButton_(mainMarket.find(idsOf(side).accept)) {
  connect(owner, list_.selectionChanged, [this] {
    // The range of the new offer must be in place first, so that 0 is raised to its lowest amount.
    refresh();
    bar_.setAmount(0);  // the least: an amount that was meant for another offer must not stay
  });
  connect(owner, bar_.widget().valueChanged, [this] { showAmount(); });
  connect(owner, acceptButton_.clicked, [this] { accept(); });
  connect(owner, payments().changed, [this] { showAmount(); });
  showAmount();
}

void OfferList::show(Offers arrived, bool isUpdate) {
  // The key alone is not enough: if the chosen offer falls from 5 pieces to 4, the amount goes
  // back to the least, while an unchanged offer keeps it.
  const auto chosen = [this] {
    const Offer* offer = list_.selected<Offer>();
    return offer ? std::pair(offer->key(), offer->amount) : std::pair<std::int64_t, std::uint16_t>();
  };
  const auto before = chosen();
  if (isUpdate)
    applyUpdate(offers_, arrived);
  else
    offers_ = std::move(arrived);
  showOffers(list_, offers_, isUpdate, [this, owner = owner_](Widget& row, const Offer& offer) {
    // Tests the lambda's own copy, since the OfferList behind this may be gone when the list fills
    // a row.
    if (owner) fillRow(row, offer);
  });
  updateRange();
  if (chosen() != before) bar_.setAmount(0);
}

void OfferList::clear() {
  show({}, false);
  // show() has just made this notice visible for the empty list, though the offers are still to
  // come.
  list_.find("empty").hide();
}

void OfferList::refresh() {
  list_.refresh();
  updateRange();
}

std::int64_t OfferList::means(const Offer& offer) const {
  // Accepting a sell offer costs gold, while accepting a buy offer takes pieces from his stock.
  if (side_ == MarketAction::Sell) return affordable(getTotalMoney(), offer.price);
  return state_.visit.selected ? state_.available(*state_.visit.selected) : 0;
}

void OfferList::fillRow(Widget& row, const Offer& offer) const {
  const auto showPrice = [&](const char* id, std::int64_t gold) {
    setCell(row, id, convertGold(gold), gold > kLongestWholePrice ? convertGold(gold) : "");
  };
  setCell(row, "name", offer.holder);
  setCell(row, "amount", groupThousands(offer.amount));
  // total(1) brings an unsigned price beyond the signed range down to the highest signed value.
  showPrice("piecePrice", offer.total(1));
  showPrice("totalPrice", offer.total(offer.amount));
  setCell(row, "endAt", offerTime(offer.timestamp));
  dimRow(row, offer.amount == 0 || (means(offer) == 0 && &offer != list_.selected<Offer>()));
}

void OfferList::updateRange() {
  const Offer* offer = list_.selected<Offer>();
  const std::optional<Ware> ware = state_.visit.selected;
  // For coins, an offer of 60 with money enough gives 25 to 50 in steps of 25; without an offer
  // the range is empty.
  bar_.setRange(offer && ware ? amountsUpTo(*ware, std::min<std::int64_t>(offer->amount, means(*offer)))
                              : AmountRange());
  showAmount();
}

void OfferList::showAmount() {
  const Offer* offer = list_.selected<Offer>();
  const std::int64_t amount = offer ? bar_.amount() : 0, total = offer ? offer->total(amount) : 0;
  amountLabel_.setText(groupThousands(amount));
  totalLabel_.setText(convertGold(total));
  acceptButton_.setEnabled(amount > 0 && !payments().isOpen());
}

void OfferList::accept() {
  const Offer* offer = list_.selected<Offer>();
  const LocalPlayer* player = session().localPlayer();
  // Scripts can get here without the button, so the amount is tested again.
  if (!offer || !player || bar_.amount() == 0) return;
  if (side_ == MarketAction::Buy && offer->holder == player->name())
    return state_.refuse(tr("You cannot accept your own offer."));
  // The amount fits 16 bits because updateRange bounds it by the offer's own amount.
  payments().send(
      request::AcceptMarketOffer{offer->timestamp, offer->counter, static_cast<std::uint16_t>(bar_.amount())});
}

}  // namespace qn::game_market
