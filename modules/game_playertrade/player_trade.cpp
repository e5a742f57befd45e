/*
 * Shows both sides of a trade in one window, and tells the server when the player closes it or
 * inspects an item. Offers from the server and from scripts meet in fillTrade, which makes the
 * window at the first offer and rebuilds the side concerned. offered_ records which sides have
 * come in, so that a trade still open when the game phase ends can be rebuilt from the session's
 * latest messages at the next start. The end of the trade clears it and destroys the window.
 */
#include "modules/game_playertrade/player_trade.h"

#include "engine/protocol/messages/trade.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/item_worth.h"
#include "modules/modulelib/handover.h"

namespace qn {

namespace {

constexpr int kOfferRow = 34;

// Scripts pass items as objects, while the server's messages carry their data; fillTrade takes
// data alone.
std::vector<ItemData> dataOf(const std::vector<Item*>& items) {
  std::vector<ItemData> all;
  for (const Item* item : items) all.push_back(needed(item).data());
  return all;
}

}  // namespace

MODULE(game_playertrade, PlayerTrade, 1125)

Class& PlayerTrade::type() {
  using Self = PlayerTrade;
  static Class c = Class::of<Self>("PlayerTrade", Controller::type())
                       .property("tradeWindow", [](Self& self) { return self.hasUi() ? &self.ui() : nullptr; })
                       .operation("onGameOwnTrade",
                                  [](Self& self, const std::string& name, const std::vector<Item*>& items) {
                                    self.fillTrade(name, dataOf(items), false);
                                  })
                       .operation("onGameCounterTrade",
                                  [](Self& self, const std::string& name, const std::vector<Item*>& items) {
                                    self.fillTrade(name, dataOf(items), true);
                                  })
                       .operation("onGameCloseTrade", &Self::onGameCloseTrade);
  return c;
}

void PlayerTrade::onGameStart() {
  connect(phase(), Session::heard<event::GameOwnTrade>(),
          [this](const event::GameOwnTrade& offer) { fillTrade(offer.name, offer.items, false); });
  connect(phase(), Session::heard<event::GameCounterTrade>(),
          [this](const event::GameCounterTrade& offer) { fillTrade(offer.name, offer.items, true); });
  connect(phase(), Session::heard<event::GameCloseTrade>(), [this] { onGameCloseTrade(); });

  // The session's latest offer may belong to a trade that has ended, so the flags decide whether
  // it is shown again.
  const Offered before = takeOver<Offered>().value_or(Offered());
  if (const auto* offer = session().latest<event::GameOwnTrade>(); offer && before.own)
    fillTrade(offer->name, offer->items, false);
  if (const auto* offer = session().latest<event::GameCounterTrade>(); offer && before.counter)
    fillTrade(offer->name, offer->items, true);
}

void PlayerTrade::onGameEnd() { handOver(std::exchange(offered_, {})); }

void PlayerTrade::onGameCloseTrade() {
  // Cleared so that the finished trade does not come back at the next start.
  offered_ = {};
  destroyUi();
}

void PlayerTrade::createTrade() {
  auto& window = dynamic_cast<MiniWindow&>(loadUi("tradewindow", nullptr));
  window.find("miniwindowTitle").setText(tr("Trade"));
  window.find("miniwindowIcon").change(&ComputedStyle::image, Image::load(folder() + "/images/title"));
  window.setup();
  // These stand outside its contents, and would lie on the title bar of the folded window.
  const auto showParts = [&window] {
    for (const char* id : {"ownTradeLabel", "counterTradeLabel", "tradeItem", "acceptButton"})
      window.find(id).setVisible(!window.isMinimized());
  };
  connect(&window, window.minimized, showParts);
  connect(&window, window.maximized, showParts);
  connect(phase(), window.closed, [] { session().send(request::RejectTrade{}); });
  window.openWhenThereIsRoom();
}

void PlayerTrade::fillTrade(const std::string& name, const std::vector<ItemData>& items, bool isCounter) {
  if (!session().isOnline()) return;
  if (!hasUi()) createTrade();
  (isCounter ? offered_.counter : offered_.own) = true;
  // The icon shows the first item of whichever offer came last, and gets id 0 for an empty offer.
  ui().find<ItemView>("tradeItem").setItemId(items.empty() ? 0 : items.front().id);
  Widget& partner = ui().find(isCounter ? "counterTradeLabel" : "ownTradeLabel");
  partner.setText(name);
  partner.setTooltip(name);  // a long one is cut
  // An empty counter offer leaves nothing to accept. The player's own offer does not touch the
  // button.
  if (isCounter) ui().find("acceptButton").setEnabled(!items.empty());

  Widget& side = ui().find(isCounter ? "counterTradeContainer" : "ownTradeContainer");
  // The former views go first; otherwise a repeated offer would be added to the old one.
  side.destroyChildren();
  for (std::size_t index = 0; index < items.size(); ++index) {
    auto& view = dynamic_cast<ItemView&>(*Widget::createNeeded("Item", &side));
    view.setItem(make<Item>(items[index]).get());
    view.setVirtual(true);
    view.setDraggable(false);
    showTier(view, items[index].tier);
    // The index travels in one byte: index 255 can still be inspected, while the item at 256 is
    // shown but gets no click action.
    if (index > UINT8_MAX) continue;  // a request cannot name it
    connect(phase(), view.clicked, [isCounter, index] {
      session().send(request::InspectTradeItem{isCounter, static_cast<std::uint8_t>(index)});
    });
  }
  // All that changes hands stays in sight.
  const int offers = std::max(ui().find("ownTradeContainer").height(), ui().find("counterTradeContainer").height());
  auto& window = dynamic_cast<MiniWindow&>(ui());
  // The taller side decides, with 34 as the least: heights 0 and 68 give 68, 0 and 0 give 34.
  window.setContentMinimumHeight(std::max(offers, kOfferRow));
  if (window.column()) window.column()->fitAll();
}

}  // namespace qn
