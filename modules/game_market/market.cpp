/*
 * Joins the server's market messages to the market window and to the state both share. Depot
 * counts arrive with a MarketEnter event, pass through entriesOf() into the visit's stock and open
 * or refresh the window. Offers arrive one by one and gather in the visit until a MarketBrowse
 * event hands the answer to the window. The window is built by window() on first need, so code
 * that must not create one asks isOpen() or tests window_ beforehand. A market that is open when
 * the game ends hands its visit to the next onGameStart().
 */
#include "modules/game_market/market.h"

#include "engine/base/translate.h"
#include "engine/modules/application.h"
#include "engine/protocol/messages/store.h"
#include "engine/script/script_host.h"
#include "engine/system/system.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_market/market_window.h"
#include "modules/game_store/store.h"
#include "modules/gamelib/message_modes.h"
#include "modules/modulelib/handover.h"

namespace qn {

using namespace game_market;
using View = MarketWindow::View;

namespace {

// Time in milliseconds between asking for an item's offers and listing that item, see
// onRedirect().
constexpr int kRedirectMs = 100;

/// The visit that a change of language has interrupted.
struct LeftVisit {
  // The counts travel with the choice because onGameEnd() empties the visit that holds them.
  Stock stock;
  ItemBrowser::Choice choice;
};

std::vector<Stock::Entry> entriesOf(const event::MarketEnter& enter) {
  // Without this feature an entry carries no tier at all, which Stock::Entry keeps apart from tier
  // 0.
  const bool hasTiers = session().hasFeature(Feature::GameThingUpgradeClassification);
  std::vector<Stock::Entry> entries;
  for (const event::DepotItem& item : enter.depot)
    entries.push_back({item.itemId, hasTiers ? std::optional(*item.tier) : std::nullopt, item.count});
  return entries;
}

}  // namespace

MODULE(game_market, Market, 1100)

void Market::onInit() {
  // Set once for the controller, since the state outlasts each window that reports through it.
  state_.refuse = [this](const std::string& reason) { onMarketErrorMessage(reason); };
  registerMessageMode(this, MessageMode::MarketError, [this](MessageMode, const std::string& text) {
    // The refusal is the answer to a pending trade, so the trade is settled before the player is
    // told. A closed market must not be built just to hear of it, hence the isOpen() test below.
    state_.visit.trades.answered();
    onMarketErrorMessage(text);
    if (isOpen()) window().onRefused();
  });
  ScriptHost::the().setGlobal("matchText", part("matchText"));
}

void Market::onGameStart() {
  connect(phase(), Session::heard<event::MarketEnter>(), [this](const event::MarketEnter& enter) {
    // When answered() returns false the whole event is passed over, so neither the form nor the
    // depot counts change.
    if (!state_.visit.trades.answered()) return;
    if (isOpen()) window().form.accepted();
    onMarketEnter(entriesOf(enter));
  });
  // hide() sends nothing, so a leave that came from the server is not echoed back to it.
  connect(phase(), Session::heard<event::MarketLeave>(), [this] { hide(); });
  connect(phase(), Session::heard<event::MarketReadOffer>(),
          [this](const event::MarketReadOffer& offer) { onMarketReadOffer(offer); });
  connect(phase(), Session::heard<event::MarketBrowse>(), [this](const event::MarketBrowse& browse) {
    if (isOpen()) {
      state_.visit.trades.answered();
      if (state_.visit.trades.isRead()) window().form.accepted();
    }
    // This runs for a closed market too, and window() then builds one to take the answer.
    window().onMarketBrowse(browse);
  });
  connect(phase(), Session::heard<event::MarketDetail>(),
          [this](const event::MarketDetail& detail) { window().onMarketDetail(detail); });
  connect(phase(), session().balanceChanged,
          [this](std::uint64_t, std::uint64_t, ResourceType kind) { onResourcesBalanceChange(kind); });
  follow<event::ParseStoreGetCoin>([this](const event::ParseStoreGetCoin& balance) {
    onParseStoreGetCoin(balance.coins, balance.transferableCoins);
  });

  // Empty unless onGameEnd() handed a visit over. The stock is set before the window is filled,
  // and choose() comes last because show() resets class and tier and would undo the restored ones.
  const auto left = takeOver<LeftVisit>();
  if (!left) return;
  state_.visit.depotLockerItems = left->stock;
  window().browser.reset();
  show();
  window().browser.choose(left->choice);
}

void Market::onGameEnd() {
  // The choice is read from the browser, so this has to precede the destruction of the window.
  if (isOpen()) handOver(LeftVisit{state_.visit.depotLockerItems, window().browser.choice()});
  if (window_) std::exchange(window_, nullptr)->destroy();
  destroyUi();
  ScriptHost::the().setGlobal("marketWindow", {});
  state_.visit = {};
}

// The window

MarketWindow& Market::window() {
  // A window object whose widgets are gone counts as none and is replaced. Selection and listed
  // item are cleared with it, as the new list starts with nothing selected.
  if (!window_ || !hasUi()) {
    if (!session().isOnline()) throw std::runtime_error("the market is there only during a game");
    if (window_) std::exchange(window_, nullptr)->destroy();
    state_.visit.selected = state_.visit.listed = {};
    state_.catalogue.configureList();
    for (const char* styles : {"styles", "offers", "own_offers"})
      LayoutLoader::the().importStyle(folder() + "/" + styles);
    window_ = make<MarketWindow>(loadUi("t_market"), state_);
    ScriptHost::the().setGlobal("marketWindow", &ui());
  }
  return static_cast<MarketWindow&>(*window_);
}

void Market::onMarketEnter(const std::vector<Stock::Entry>& items) {
  if (!session().isOnline()) return;
  state_.catalogue.configureList();
  // The new stock replaces the former one entirely; an open window then keeps its page and search
  // and is only refreshed.
  state_.visit.depotLockerItems = Stock(items);
  if (isOpen()) return window().refresh();
  window().browser.reset();
  show();
  // What the page showed when it was left may be over by now.
  if (window().showsOwnPage()) window().myOffersButton(window().view() == View::History ? "historyButton" : "myOffers");
}

void Market::openWith(std::vector<Stock::Entry> items) {
  // When the market is already open the given items are not used.
  if (isOpen()) return show();
  if (const auto* told = session().latest<event::MarketEnter>())
    std::ranges::copy(entriesOf(*told), std::back_inserter(items));
  onMarketEnter(items);
}

void Market::show() {
  if (!session().isOnline()) return;
  // Only this way of opening resets class and tier; toggle() goes straight to bringUp() and keeps
  // them.
  window().browser.resetClassAndTier();
  bringUp();
}

void Market::bringUp() {
  window().showMoney();
  if (const auto* balance = session().latest<event::ParseStoreGetCoin>())
    window().showCoins(balance->coins, state_.coins());
  window().refresh();
  // Money, coins and lists are brought up to date even in an open window. The form's return to
  // selling and the raising of the window happen only on opening.
  if (isOpen()) return;
  window().form.changeOfferType(MarketAction::Sell);
  showOnTop(ui(), window().showsOwnPage() ? nullptr : &ui().find("searchText"));
}

void Market::hide() {
  if (!window_ || !hasUi()) return;
  if (window().view() == View::Details) window().setView(View::Offers);
  putAway();
}

void Market::closeMarket() {
  if (!window_ || !hasUi()) return;
  if (window().showsOwnPage()) window().setView(View::Offers);
  putAway();
}

void Market::putAway() {
  // Read before ui().hide(), after which isOpen() is false and the focus would not go back to the
  // game.
  const bool wasOpen = isOpen();
  state_.visit.trades.windowClosed();
  ui().hide();
  window().browser.onClearSearch(false);
  window().clearOffers();
  if (auto* screen = loaded<GameInterface>(); screen && wasOpen) screen->rootPanel().focus();
}

void Market::toggle() {
  if (isOpen()) {
    // Unlike putAway(), this leaves search, page and offers as they are, so the next toggle()
    // shows them again.
    sendMarketLeave();
    state_.visit.trades.windowClosed();
    ui().hide();
  } else if (session().isOnline()) {
    bringUp();
  }
}

// What the server says

void Market::onMarketReadOffer(const event::MarketReadOffer& offer) {
  const auto kind = static_cast<MarketRequest>(offer.var);
  // A kind other than history or own offers counts as an answer to browsing.
  Reply& reply = kind == MarketRequest::MyHistory  ? state_.visit.history
                 : kind == MarketRequest::MyOffers ? state_.visit.own
                                                   : state_.visit.browsed;
  // Action 0 is a buy offer and every other value a sell offer, so an event with action 1 lands in
  // reply.sell.
  const MarketAction action = offer.action == 0 ? MarketAction::Buy : MarketAction::Sell;
  (action == MarketAction::Buy ? reply.buy : reply.sell)
      .push_back({offer.timestamp, offer.counter, action, offer.itemId, offer.amount, offer.price, offer.playerName,
                  offer.state, offer.itemTier});
}

void Market::onMarketErrorMessage(const std::string& message) { tell(tr("Error"), message); }

void Market::onResourcesBalanceChange(ResourceType kind) {
  using enum ResourceType;
  // Dropping the store's figure makes coins() fall back to getTransferableQuendCoins(). It happens
  // before the isOpen() test so that a closed market does not keep an outdated number.
  if (kind == TransferableCoins) state_.visit.storeCoins.reset();
  if (!isOpen() || (kind != BankBalance && kind != GoldEquipped && kind != TransferableCoins)) return;
  window().showMoney();
  window().refresh();
}

void Market::onParseStoreGetCoin(std::uint32_t coins, std::uint32_t transferableCoins) {
  // Kept even while closed, so that the next opening shows it.
  state_.visit.storeCoins = transferableCoins;
  if (!isOpen()) return;
  window().showCoins(coins, transferableCoins);
  window().refresh();
}

// From and to other windows

void Market::onShowRedirect(const ThingType& item) {
  // Fills the list but does not show a closed window; the caller opens it.
  if (!session().isOnline()) return;
  if (window().showsOwnPage()) window().setView(View::Offers);
  window().browser.onShowRedirect(item);
}

void Market::onRedirect(ThingType& item) {
  // The request leaves at once, while the list follows after kRedirectMs. The Ref in the callback
  // keeps the type alive until then.
  sendMarketAction(MarketRequest::BrowseItem, Ware{static_cast<std::uint16_t>(item.id())});
  scheduleNamed(
      "redirect", [this, type = Ref<ThingType>(&item)] { onShowRedirect(*type); }, kRedirectMs);
}

void Market::buyPoints() {
  const std::string address = Application::the().service("getCoinsUrl");
  if (address.empty())
    tell(tr("Information"), tr("Donation URL not configured. Please contact the server administrator."));
  else
    SystemServices::the().openWebAddress(address);
}

void Market::openStorePotions() {
  if (isOpen()) closeMarket();
  // Nothing more happens when the store module is not loaded.
  if (auto* store = loaded<Store>()) store->showCategory("Consumables", "Potions");
}

}  // namespace qn
