#pragma once

#include "modules/game_shop/offer_view.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/sent_window.h"

namespace qn {

/// The shop of servers that have no store in their protocol: a script of theirs (see serverSIDE) answers it in JSON.
/// All that it knows belongs to one game. Its windows are made when they are first shown.
class Shop : public Controller {
  OBJECT(Shop)
 public:
  /// Nothing happens outside a game.
  void toggle();
  void show();
  void hide();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override { game_ = {}; }

 private:
  void send(const char* action, Record data);
  void onMessage(const std::string& text);
  void onGameShopFetchBase(const Value& data);
  void onGameShopFetchOffers(const Value& data);
  void onGameShopFetchDescription(const Value& data);
  void onGameShopUpdatePoints(const Value& data);
  void onGameShopUpdateHistory(const Value& data);
  void onGameShopMsg(const Value& data);
  /// Once he has done with the window in which he answers, writes or reads. A refused one comes back afterwards.
  void showMessage(const std::string& title, const std::string& text, bool isClosing, const SentWindow& refused);

  void buildWindow();
  void showBalances();
  /// The dialog, with what he has entered before. For one that awaits the server's answer, a new one.
  void openDialog(Weak<Widget>& dialog, std::string_view layout);

  // Categories and offers
  void showCategories();
  /// By a row of the category list, or its button.
  void select(const Ref<Widget>& row);
  void selectCategory(const std::optional<std::string>& title);
  void showOffers();
  void selectOffer(const Ref<Widget>& row);
  void updateDescription();
  const game_shop::OfferRow* selectedOffer() const;
  void onTypeSearch();
  void onSearch();

  // Purchases
  void onOfferBuy(const Ref<Widget>& button);
  bool pay(Record purchase);
  void changeName(const game_shop::Offer& offer);
  void confirmChangeName();
  void cancelChangeName();
  void buyPoints() const;

  // Gifts
  void toggleGiftCoins();
  void showGiftAmount(const char* label, std::int64_t amount);
  void confirmGiftCoins();
  void cancelGiftCoins();

  // History
  void showHistory();
  void hideHistory();
  void turnHistory(int pages);

  struct PerGameState {
    bool isRunning = false;
    game_shop::Catalogue catalogue;
    game_shop::Balances balances;
    std::vector<game_shop::HistoryEntry> history;
    int page = 1;
    std::string donationLink;
    std::optional<std::string> category;  // the selected one
    std::optional<game_shop::Offer> nameChange;
    Weak<Widget> giftWindow, nameWindow;
    SentWindow sent;        // one of these two
    Weak<Widget> question;  // whether he wants to pay
    Weak<Widget> message;   // what the server has answered
  };
  PerGameState game_;
};

}  // namespace qn
