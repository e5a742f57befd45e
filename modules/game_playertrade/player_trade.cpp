#include "modules/game_playertrade/player_trade.h"

#include "engine/protocol/messages/trade.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/item_worth.h"

namespace qn {

MODULE(game_playertrade, PlayerTrade, 1125)

Class& PlayerTrade::type() {
  static Class c =
      Class::of<PlayerTrade>("PlayerTrade", Controller::type()).property("tradeWindow", [](PlayerTrade& self) {
        return self.hasUi() ? &self.ui() : nullptr;
      });
  return c;
}

void PlayerTrade::onGameStart() {
  connect(phase(), Session::heard<event::GameOwnTrade>(),
          [this](const event::GameOwnTrade& offer) { fillTrade(offer.name, offer.items, false); });
  connect(phase(), Session::heard<event::GameCounterTrade>(),
          [this](const event::GameCounterTrade& offer) { fillTrade(offer.name, offer.items, true); });
  connect(phase(), Session::heard<event::GameCloseTrade>(), [this] { destroyUi(); });
}

void PlayerTrade::createTrade() {
  auto& window = dynamic_cast<MiniWindow&>(loadUi("tradewindow", nullptr));
  window.find("miniwindowTitle").setText(tr("Trade"));
  window.find("miniwindowIcon").change(&Looks::image, Image::load("images/title"));
  window.setup();
  connect(phase(), window.closed, [] { session().send(request::RejectTrade{}); });
  window.setParent(&needed(loaded<GameInterface>()).rootPanel().find("gameRightPanel"));
  if (window.column()) window.column()->fitAll(&window);
}

void PlayerTrade::fillTrade(const std::string& name, const std::vector<ItemData>& items, bool isCounter) {
  if (!hasUi()) createTrade();
  ui().find<ItemView>("tradeItem").setItemId(items.empty() ? 0 : items.front().id);
  ui().find(isCounter ? "counterTradeLabel" : "ownTradeLabel").setText(name);
  if (isCounter) ui().find("acceptButton").setEnabled(!items.empty());

  Widget& side = ui().find(isCounter ? "counterTradeContainer" : "ownTradeContainer");
  side.destroyChildren();
  for (std::size_t index = 0; index < items.size(); ++index) {
    auto& view = dynamic_cast<ItemView&>(*Widget::createNeeded("Item", &side));
    view.setItem(make<Item>(items[index]).get());
    view.setVirtual(true);
    view.setDraggable(false);
    showTier(view, items[index].tier);
    if (index > UINT8_MAX) continue;  // a request cannot name it
    connect(phase(), view.clicked, [isCounter, index] {
      session().send(request::InspectTradeItem{isCounter, static_cast<std::uint8_t>(index)});
    });
  }
}

}  // namespace qn
