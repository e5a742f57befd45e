#pragma once

#include "engine/toolkit/library/mini_window.h"
#include "modules/game_battle/creature_list.h"
#include "modules/game_battle/list_settings.h"

namespace qn::game_battle {

/// One battle list with its window: name, order and filters, as its settings keep them.
class BattleListInstance : public Object {
 public:
  static constexpr int kMain = 0;

  /// The window is one of the layout "battle", already set up. It ends with the list.
  BattleListInstance(int id, MiniWindow& window, BattleButtons& buttons);
  /// Call once, after a Ref holds it.
  void setUp();
  void destroy() override;

  int id() const { return id_; }
  bool isMain() const { return id_ == kMain; }
  MiniWindow& window() const { return *window_; }
  /// The lists of other characters have no place on the screen, and follow no creatures.
  bool isInGame() const { return isMain() || window_->parent(); }
  CreatureList& list() { return list_; }
  const ListSettings& stored() const { return stored_; }

  /// Rebuilds the list. False outside a game.
  bool checkCreatures();
  /// See ListSettings.
  bool setFilter(const std::string& flag);
  /// Checks or unchecks a hide button, and keeps that.
  void onFilterButtonClick(Widget& button);

  void setName(const std::string& name);
  void updateTitle() { showTitle(stored_.name()); }
  void showTitle(const std::string& name) { window_->find("miniwindowTitle").setText(name); }

  void setFilterPanelShown(bool on);
  void toggleFilterPanel() { setFilterPanelShown(stored_.isHidingFilters()); }

  void loadLockState();
  void loadHideButtonStates();
  /// As a new list is.
  void clearAllConfigurations();

  /// The player wants another list.
  Signal<"onNewList"> newListWanted;
  /// The player closes it himself, where a column may also do so.
  Signal<"onDismiss"> dismissed;

 private:
  void onOpen();
  void layOutFilterPanel();
  void keepLeastHeight();

  // In list_menus.cpp
  void showContextMenu(const Widget& button);
  void showWindowMenu(Point at);
  void onMenuAction(const std::string& id);
  void openEditNameDialog();

  int id_;
  Ref<MiniWindow> window_;
  ListSettings stored_;
  CreatureList list_;
  std::vector<Ref<Widget>> hideButtons_;  // in the order of kHideFilters
  Weak<Widget> nameDialog_;
  bool isGrowing_ = false;
};

}  // namespace qn::game_battle
