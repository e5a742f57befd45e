#pragma once

#include "engine/protocol/messages/loot.h"
#include "modules/game_interface/item_picker.h"
#include "modules/game_quickloot/loot_file.h"
#include "modules/modulelib/controller.h"

namespace qn {

class PopupMenu;

/// Quick loot: which items the server takes from corpses for this character, and into which of his bags they go.
class QuickLoot : public Controller {
  OBJECT(QuickLoot)
 public:
  /// The two lists, by their numbers for scripts and in the file.
  enum List { Skipped = 1, Accepted = 2 };
  /// The one that the server obeys. Operations that are given no list mean this one.
  List activeList() const;

  bool lootExists(std::uint16_t itemId, std::optional<List> list = {}) const;
  void addLootList(std::uint16_t itemId, std::optional<List> list = {});
  void removeLootList(std::uint16_t itemId, std::optional<List> list = {});
  /// Whether the active list lets the server take it from corpses.
  bool isLooted(std::uint16_t itemId) const;
  void setLooted(std::uint16_t itemId, bool isLooted);
  /// An entry that changes it.
  void addMenuEntry(PopupMenu& menu, std::uint16_t itemId) const;
  /// What they hold, or which of them is active.
  Signal<"onListsChange"> listsChanged;

  void show();
  void hide();
  void toggle();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  const std::vector<std::uint16_t>& ids(std::optional<List> list) const;
  /// Gives the ids to the function, then tells the server and the window.
  void change(std::optional<List> list, const std::function<void(std::vector<std::uint16_t>&)>& edit);
  void send(List list) const;
  void setActiveList(List list);
  void start(const event::QuickLootContainers& report);

  // See loot_window.cpp. A control is one of a row's, and holds its LootAction in a field.

  void buildWindow();
  void loadFilterItems();
  void pickListItem();
  void showContainers();
  void chooseItem(Widget& control);
  bool openContainer(Widget& control) const;
  void clearItem(Widget& control);
  /// Of the active list, those that the search leaves.
  std::vector<std::uint16_t> shownItems() const;
  void clearShownItems();
  void fallback(bool isOn);

  game_quickloot::LootFile file_;
  event::QuickLootContainers report_;  // with what the player has chosen since
  ItemPicker picker_;
};

}  // namespace qn
