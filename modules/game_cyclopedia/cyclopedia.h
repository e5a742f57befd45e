#pragma once

#include <string>
#include <vector>

#include "modules/game_cyclopedia/item_values.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_cyclopedia {
class Tab;
struct TabKind;
}  // namespace game_cyclopedia

/// The encyclopaedia of the game: one window with a page for each tab. It is made when it is first opened, and ends
/// with the game.
///
/// The tabs are "items", "bestiary", "charms", "map", "houses", "character", "bosstiary", "bossSlot" and
/// "magicalArchives". Outside a game nothing opens.
class Cyclopedia : public Controller {
  OBJECT(Cyclopedia)
 public:
  /// Opens the window on a tab, or loads that tab afresh.
  void show(const std::string& tab);
  void hide();
  /// Closes an open window, whatever tab it shows.
  void toggle(const std::string& tab) { isVisible() ? hide() : show(tab); }
  bool isVisible() const { return hasUi() && ui().isShown(); }
  /// As show, but a tab that is shown stays as it is. False when nothing can be shown.
  bool openTab(const std::string& tab);
  /// Opens the items tab on an item, given by its id or by its name.
  void openItem(const Value& item);
  /// Whether a description of this item that comes now is for the open window, which has asked for it.
  bool takesDetailOf(std::uint16_t itemId);

  /// What items are worth to the character; there also while the window is not.
  ItemValues& items() const { return *items_; }

  /// For the tabs among themselves; none outside a game.
  template <class T>
  T* tab() const {
    return static_cast<T*>(tabOfType(T::type()));
  }

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1310}; }
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override { items_->saveJson(); }
  /// Scripts find the tabs by their classes' names, and their operations here.
  Value part(Name name) const override;

 private:
  struct Entry {
    const game_cyclopedia::TabKind* kind;
    Ref<game_cyclopedia::Tab> tab;
  };

  game_cyclopedia::Tab* tabOfType(const Class& type) const;
  void buildWindow();
  void selectWindow(const std::string& key, bool isBackButtonPress);
  void toggleBack();
  void resetTabs();
  void leaveTab();
  void showNavigation();
  void showBalances();

  Ref<ItemValues> items_ = make<ItemValues>();
  std::vector<Entry> tabs_;  // of this game
  std::string shownTab_;     // empty: none
  std::vector<std::string> tabStack_;
  std::vector<Weak<Widget>> toolbarButtons_;
};

}  // namespace qn
