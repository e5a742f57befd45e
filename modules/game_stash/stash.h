#pragma once

#include "modules/game_stash/stash_items.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/server_requests.h"

namespace qn {

/// The supply stash. Its window opens when the server reports what it holds, and nothing of it outlasts its closing.
class Stash : public Controller {
  OBJECT(Stash)
 public:
  bool isOpen() const { return hasUi(); }
  void onSupplyStashClose();
  /// Leaves it for the window of the loot containers.
  void openManageContainers();

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1180}; }
  void onGameStart() override;
  void onGameEnd() override;

 private:
  void onReport(const event::SupplyStash& report);
  void buildWindow();
  void offerCategories();
  game_stash::StashFilter filter() const;
  void onSearchChange();
  void renderItems();

  void askForAmount(std::uint16_t itemId, std::uint32_t amount);
  void showMenu(const game_stash::StashEntry& entry, Point at);
  void showInCyclopedia(std::uint16_t itemId);
  void showInMarket(const Ref<ThingType>& type);

  game_stash::StashItems items_;
  ServerRequests requests_;
  int usedLast_ = 0, openedBy_ = 0;  // ids of items
  Weak<Widget> amountDialog_;
  bool isFillingChoices_ = false;  // changes of the combo boxes meanwhile are not the player's input
};

}  // namespace qn
