/*
 * Turns what the player writes into an offer of his own and sends it. An edit of the price goes
 * through onPiecePriceEdit, which reduces the text to digits, sets price_ and bounds the bar;
 * showFigures then derives the totals, the fee and the state of the button. createMarketOffer asks
 * objection() once more before it sends. The form keeps its text after that, until accepted()
 * finds the same price still in it.
 */
#include "modules/game_market/offer_form.h"

#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "modules/game_market/wording.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_market {
namespace {

constexpr std::size_t kMostDigits = 12;
constexpr int kBrowseAgainMs = 500;

}  // namespace

std::string priceDigits(std::string text) {
  text = digitsOf(std::move(text));
  // 13 digits are one keystroke too many and lose the last; 14 or more become the highest price.
  // At most 12 remain, so std::stoll cannot overflow later.
  if (text.size() > kMostDigits) text.pop_back();
  return text.size() > kMostDigits ? std::to_string(kHighestPiecePrice) : text;
}

OfferForm::OfferForm(Object* owner, Widget& mainMarket, MarketState& state)
    : owner_(owner),
      panel_(mainMarket.find("createOffer")),
      state_(state),
      priceField_(panel_.find("piecePriceCreate")),
      bar_(panel_.find<ScrollBar>("amountCreateScrollBar")) {
  connect(owner, panel_.find("createOfferSell").clicked, [this] { changeOfferType(MarketAction::Sell); });
  connect(owner, panel_.find("createOfferBuy").clicked, [this] { changeOfferType(MarketAction::Buy); });
  connect(owner, priceField_.textChanged, [this] { onPiecePriceEdit(); });
  connect(owner, bar_.widget().valueChanged, [this] {
    // This may also run when a new range moves the bar, which is why onPiecePriceEdit keeps a copy
    // of the amount.
    chosenAmount_ = bar_.amount();
    showFigures();
  });
  connect(owner, panel_.find("createButton").clicked, [this] { createMarketOffer(); });
  connect(owner, payments().changed, [this] { showFigures(); });
  showKind();
  showFigures();
}

void OfferForm::changeOfferType(MarketAction kind) {
  if (std::exchange(state_.currentActionType, kind) == kind) return;
  showKind();
  clear();
}

void OfferForm::showKind() {
  panel_.find("createOfferSell").setChecked(isSelling());
  panel_.find("createOfferBuy").setChecked(!isSelling());
  panel_.find("grossProfit").setText(isSelling() ? tr("Gross Profit:") : tr("Price:"));
  panel_.find("profitLabel").setText(isSelling() ? tr("Total Profit:") : tr("Total Price:"));
}

void OfferForm::clear() {
  priceField_.setText({}, true);
  // Reset before the call below, which would otherwise put the old amount back on the bar.
  chosenAmount_ = 0;
  onPiecePriceEdit();
}

void OfferForm::onPiecePriceEdit() {
  const std::string digits = priceDigits(priceField_.text());
  priceField_.setText(digits, true);
  const std::optional<Ware> ware = state_.visit.selected;
  price_ = ware && !digits.empty() ? std::optional<std::int64_t>(std::stoll(digits)) : std::nullopt;

  AmountRange range;
  if (price_) {
    const ThingType* type = state_.catalogue.typeOf(ware->itemId);
    // The fee is left out of this bound; objection() adds it.
    const std::int64_t pieces =
        isSelling() ? state_.available(*ware) : affordable(getTotalMoney(), static_cast<std::uint64_t>(*price_));
    range = amountsToOffer(*ware, type && type->has(ThingAttribute::Stackable), *price_, pieces);
  }
  // While he writes a price the range may be short, or empty. His amount outlasts that.
  const std::int64_t chosen = chosenAmount_;
  // With 10,000 gold and 100 pieces chosen, a price typed as 5, 50, 500 allows 2000, 200 and then
  // 20. The bar drops to 20, but the copy is put back into chosenAmount_, so deleting the last 0
  // shows 100 again.
  bar_.setRange(range);
  bar_.setAmount(chosen);
  chosenAmount_ = chosen;
  showFigures();
}

void OfferForm::showFigures() {
  // 12 digits of price times at most 64,000 pieces stay far below the limit of 64 bits, so the
  // test for too large a total may follow the product.
  const std::int64_t amount = bar_.amount(), price = price_.value_or(0), gross = price * amount;
  const std::int64_t fee = price_ ? marketFee(price, amount) : 0;
  const bool isTooMuch = isTooLarge(price, amount);
  const auto figure = [&](std::int64_t gold) { return isTooMuch ? tr("TOO LARGE") : convertGold(gold, true); };
  panel_.find("createOfferAmount").setText(tr("Amount: ") + std::to_string(amount));
  panel_.find("grossAmount").setText(figure(gross));
  panel_.find("grossAmount").setField("value", price);
  panel_.find("feeAmount").setText(convertGold(fee));
  // For 10 pieces at 30 the fee is 20: a seller gets 280, a buyer pays 320.
  panel_.find("profitAmount").setText(figure(isSelling() ? gross - fee : gross + fee));
  panel_.find("createButton").setEnabled(price_ && !isTooMuch && (amount > 0 || !isSelling()) && !payments().isOpen());
}

std::string OfferForm::objection() const {
  // The order counts: the steps below read the selection and the price without testing them again.
  if (!state_.visit.selected) return tr("No item selected.");
  if (!price_) return tr("Invalid amount or price.");
  const std::int64_t amount = bar_.amount(), price = *price_;
  if (amount <= 0 || price <= 0) return tr("Amount and price must be greater than zero.");
  if (isSelling()) {
    const std::int64_t available = state_.available(*state_.visit.selected);
    return available < amount ? tr("Insufficient items in depot. You have %s but need %s.", available, amount) : "";
  }
  if (isTooLarge(price, amount)) return tr("Total order value is too large. Please reduce the amount or piece price.");
  const std::int64_t cost = price * amount + marketFee(price, amount);
  return getTotalMoney() < cost ? tr("Insufficient gold. You need %s gold to create this buy offer.", convertGold(cost))
                                : "";
}

void OfferForm::createMarketOffer() {
  if (const std::string reason = objection(); !reason.empty()) return state_.refuse(reason);
  const Ware ware = *state_.visit.selected;
  if (!payments().send(request::CreateMarketOffer{static_cast<std::uint8_t>(state_.currentActionType), ware.itemId,
                                                  ware.tier, static_cast<std::uint16_t>(bar_.amount()),
                                                  static_cast<std::uint64_t>(*price_),
                                                  panel_.find("anonymous").isChecked()}))
    return;
  sentPrice_ = price_;
  // Makes the next answer replace the whole list; as an update it would ignore an offer that is
  // not listed yet.
  state_.visit.listed.reset();
  scheduleEvent(
      owner_, [this] { state_.browse(); }, kBrowseAgainMs);
}

void OfferForm::accepted() {
  // If he sent at 3 and has since written 45, the field is left alone. The exchange makes a second
  // call do nothing.
  const std::optional<std::int64_t> sent = std::exchange(sentPrice_, {});
  if (sent && sent == price_) clear();
}

}  // namespace qn::game_market
