#pragma once

#include "modules/game_market/market_state.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_market {
class MarketWindow;
}

/// The market, on which players trade what lies in their depots. Its window is made when it is first opened, and ends
/// with the game.
///
/// Another window shows an item here by `openWith(...)`, and `onShowRedirect(type)` afterwards.
class Market : public Controller {
  OBJECT(Market)
 public:
  /// Opens it with these depot counts. An open one only takes the counts.
  void onMarketEnter(const std::vector<game_market::Stock::Entry>& items);
  /// For other windows. They may know of less than the server has told, or of what has come since: the higher count of
  /// a thing holds.
  void openWith(std::vector<game_market::Stock::Entry> items = {});
  /// Lists one item in all its tiers, and asks for the offers of the lowest.
  void onShowRedirect(const ThingType& item);

  bool isOpen() const { return window_ && hasUi() && ui().isShown(); }
  void show();
  /// It begins with the offers again, and nothing is selected. The server is not told.
  void hide();
  /// The server is told when it closes.
  void toggle();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override { onGameEnd(); }
  /// The market's tables, and the operations of the own offers and of the history.
  Value part(Name name) const override;

 private:
  /// Made when there is none. Throws outside a game.
  game_market::MarketWindow& window();
  void bringUp();

  void onMarketReadOffer(const event::MarketReadOffer& offer);
  void onMarketErrorMessage(const std::string& message);
  void onResourcesBalanceChange(ResourceType kind);
  void onParseStoreGetCoin(std::uint32_t coins, std::uint32_t transferableCoins);
  void onRedirect(ThingType& item);
  void buyPoints();
  void openStorePotions();

  game_market::MarketState state_;
  Ref<Object> window_;
};

}  // namespace qn
