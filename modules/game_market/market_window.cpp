/*
 * Switches the market's window between its four views and passes the server's answers on to the
 * parts that show them. Offers gather in the visit of the shared MarketState until onMarketBrowse
 * takes them out and gives them to the own offers, the history or the two lists of the selected
 * item. The browser gets clearOffers as a callback, and changes of money or stock come in through
 * refresh.
 */
#include "modules/game_market/market_window.h"

#include "engine/base/translate.h"
#include "modules/game_market/details_page.h"
#include "modules/game_market/wording.h"

namespace qn::game_market {

// Members are built in the order of the header, so the browser comes last and its callback finds
// the lists, the form and the own offers already there.
MarketWindow::MarketWindow(Widget& window, MarketState& state)
    : window_(window),
      marketPage_(window.find("contentPanel")),
      ownPage_(window.find("MarketHistory")),
      mainMarket_(marketPage_.find("mainMarket")),
      detailsMarket_(marketPage_.find("detailsMarket")),
      currentOffers_(needed(ownPage_.childById("currentOffers"))),
      offerHistory_(ownPage_.find("offerHistory")),
      state_(state),
      sellOffers(this, mainMarket_, MarketAction::Sell, state),
      buyOffers(this, mainMarket_, MarketAction::Buy, state),
      form(this, mainMarket_, state),
      ownOffers(this, currentOffers_),
      history(offerHistory_),
      browser(this, marketPage_, state, [this] { clearOffers(); }) {
  setView(View::Offers);
}

// Pages

void MarketWindow::setView(View view) {
  view_ = view;
  marketPage_.setVisible(!showsOwnPage());
  ownPage_.setVisible(showsOwnPage());
  mainMarket_.setVisible(view != View::Details);
  marketPage_.find("closeButton").setVisible(view != View::Details);
  detailsMarket_.setVisible(view == View::Details);
  marketPage_.find("marketButton").setVisible(view == View::Details);
  marketPage_.find("detailsButton").setOn(view == View::Details);
  currentOffers_.setVisible(view == View::MyOffers);
  offerHistory_.setVisible(view == View::History);
  window_.setText(view == View::MyOffers  ? tr("My Offers")
                  : view == View::History ? tr("Offer History")
                                          : tr("Market"));
}

// Id currentOffers asks for the own offers and also browses the item again, while myOffers skips
// the browsing.
void MarketWindow::myOffersButton(const std::string& id) {
  ownOffers.clear();
  const bool toOffers = id == "myOffers" || id == "currentOffers", toHistory = id == "historyButton";
  if (toOffers) sendMarketAction(MarketRequest::MyOffers);
  if (toHistory) sendMarketAction(MarketRequest::MyHistory);
  // He may have cancelled one of those that the market page lists.
  if (id != "myOffers" && !toHistory) state_.browse();

  if (toHistory)
    setView(View::History);
  else if (toOffers || !showsOwnPage())
    setView(View::MyOffers);
  else if (id == "marketButton")
    setView(View::Offers), marketPage_.find("searchText").focus();
}

// The server's answers

void MarketWindow::onMarketBrowse(const event::MarketBrowse& browse) {
  using enum MarketRequest;
  MarketState::Visit& visit = state_.visit;
  const auto kind = static_cast<MarketRequest>(browse.kind);
  // Collected rows decide before the kind does. The kind is needed when there are none: an empty
  // answer of kind MyHistory still has to empty its page.
  if (!visit.history.isEmpty() || kind == MyHistory || kind == OldMyHistory)
    return history.onParseMarketHistory(std::exchange(visit.history, {}));
  if (!visit.own.isEmpty() || kind == MyOffers || kind == OldMyOffers)
    return ownOffers.onParseMyOffers(std::exchange(visit.own, {}));

  // Taken out before the check, so the rows of a dropped answer do not mix into the next one. An
  // itemId of 0 is taken to mean the selected item.
  Reply reply = std::exchange(visit.browsed, {});
  if (!visit.selected || (browse.itemId != 0 && Ware{browse.itemId, browse.tier} != visit.selected)) return;
  // The first answer for a ware is its whole list and later ones are updates, until listed is
  // reset.
  const bool isUpdate = std::exchange(visit.listed, visit.selected) == visit.selected;
  sellOffers.show(std::move(reply.sell), isUpdate);
  buyOffers.show(std::move(reply.buy), isUpdate);
}

void MarketWindow::onRefused() {
  // Forgets the price that was sent, so a later acceptance cannot empty the form on its account.
  form.refused();
  if (view_ == View::MyOffers)
    ownOffers.askAnew();
  else
    state_.browse();
}

void MarketWindow::onMarketDetail(const event::MarketDetail& detail) {
  if (Ware{detail.itemId, detail.tier} == state_.visit.selected) showDetails(detailsMarket_, detail);
}

void MarketWindow::clearOffers() {
  // Without this reset the next answer for the same ware would count as an update and put nothing
  // into the emptied lists.
  state_.visit.listed.reset();
  sellOffers.clear();
  buyOffers.clear();
  form.clear();
  ownOffers.clear();
  clearDetails(detailsMarket_);
}

// Balances

std::vector<Widget*> MarketWindow::balanceLabels(std::string_view panelId) const {
  std::vector<Widget*> labels;
  for (const Widget* page : {&marketPage_, &currentOffers_, &offerHistory_})
    labels.push_back(&page->find(panelId).find("gold"));
  return labels;
}

void MarketWindow::showMoney() {
  const std::string parts = tr("Cash: %s\nBank: %s", convertGold(balanceOf(ResourceType::GoldEquipped)),
                               convertGold(balanceOf(ResourceType::BankBalance)));
  for (Widget* label : balanceLabels("moneyPanel")) {
    label->setText(convertGold(getTotalMoney()));
    label->setTooltip(parts);
  }
  for (Widget* label : balanceLabels("coinPanel")) label->setText(convertGold(state_.coins()));
}

void MarketWindow::showCoins(std::int64_t coins, std::int64_t transferable) {
  // With 7 coins and 123 transferable ones the tooltip tells 130 in total, while the label shows
  // 123.
  const std::string parts = tr("Total Quend Coins: %s\nIncluded transferable Quend Coins: %s",
                               convertGold(coins + transferable), convertGold(transferable));
  for (Widget* label : balanceLabels("coinPanel")) {
    label->setText(convertGold(transferable));
    label->setTooltip(parts);
  }
}

void MarketWindow::refresh() {
  browser.refresh();
  sellOffers.refresh();
  buyOffers.refresh();
  // The price has not changed, but reading it again bounds the amount by the new money or stock.
  form.onPiecePriceEdit();
}

}  // namespace qn::game_market
