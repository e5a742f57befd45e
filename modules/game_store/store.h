#pragma once

#include "engine/protocol/messages/store.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_store {
class ImageSource;
class StoreDialogs;
struct Coins;
}  // namespace game_store

/// The store, in which coins buy the server's offers. All that it shows belongs to one game; its window is made when
/// that game first needs it.
class Store : public Controller {
  OBJECT(Store)
 public:
  Store();
  ~Store() override;

  /// Nothing happens outside a game.
  void show();
  void hide();
  void toggle();
  /// Shows it, and opens a category and then one inside it as soon as the server has named them. It goes only as far
  /// as the names exist. There it selects the product of that name.
  void showCategory(const std::string& category, const std::string& subCategory, const std::string& product = {});
  /// These show it at the offers to which other windows lead.
  void showPremiumBoost();
  void showUsefulThings(UsefulOffer offer);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override { onGameEnd(); }

 private:
  friend class game_store::StoreDialogs;

  bool isOpen() const { return hasUi() && ui().isShown(); }
  Widget& window();
  struct Parts;
  const Parts& parts();
  enum Page { kHomePage, kProductPage, kHistoryPage };
  void showPage(Page page);
  bool isOnPage(Page page);
  static void showShop();
  void bringUp();
  /// Of products, or the home page.
  template <class Request>
  void openPage(Request page);
  /// Asks anew for what is shown: an offer that he has bought may be over by now, or one that has run out be back.
  void refreshPage();
  game_store::StoreDialogs& dialogs() const;

  void onParseStoreGetCoin(const event::ParseStoreGetCoin& balance);
  /// The player's resource balances, unless the server has sent the store's own.
  game_store::Coins getCoinsBalance();
  void showCoins();
  void getCoinsWebsite();

  void onParseStoreGetCategories(const event::ParseStoreGetCategories& list);
  void openCategory(Widget& element);
  void openWantedCategory();
  /// Before a page that belongs to none of them.
  void leaveCategories();
  void setCategoriesEnabled(bool on);
  void search();

  void onParseStoreCreateHome(const event::ParseStoreCreateHome& home);
  void chooseHome();
  void changeImagenHome(const std::string& direction);
  void onParseStoreCreateProducts(const event::ParseStoreCreateProducts& list);
  void onParseStoreOfferDescriptions(const event::ParseStoreOfferDescriptions& description);
  /// The details of the selected product.
  void showChosen();

  void toggleTransferHistory();
  void onParseStoreGetHistory(const event::ParseStoreGetHistory& history);
  void requestTransactionHistory(const Ref<Widget>& button);

  struct PerGameState;
  /// Throws outside a game.
  PerGameState& game() const { return needed(game_.get()); }
  Ref<PerGameState> game_;
};

}  // namespace qn
