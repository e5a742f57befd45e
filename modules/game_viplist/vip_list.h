#pragma once

#include "modules/game_mainpanel/side_window.h"
#include "modules/game_viplist/friend_list.h"

namespace qn {

class PopupMenu;

/// The players whom the character follows, and whether they are in the game. Description, icon and notice of each are
/// kept by newer servers; for older ones they stand in the settings.
class VipList : public SideWindow {
  OBJECT(VipList)
 public:
  /// Anew from what the session knows.
  void refresh();
  void hideOffline(bool on);
  void setGrouped(bool on);
  /// See sortKeyNamed. The keys that were chosen before decide between equals.
  void sortBy(const std::string& key);
  std::optional<std::string> getSortedBy() const;
  void removeVip(std::uint32_t id);

  // Dialogs (vip_dialogs.cpp). One of each kind is open at most.

  void createAddWindow();
  void createEditWindow(std::uint32_t id);
  void createAddGroupWindow();
  void createEditGroupWindow(const std::string& name, std::uint8_t id);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override { clear(); }
  void onOpen() override { showRowsSoon(); }

 private:
  using Friend = game_viplist::Friend;

  void clear();
  void add(const event::AddVip& vip);
  void changeState(const event::VipStateChange& change);
  void saveEdit(const Friend& edited);
  void applySortKeys();
  bool hidesOffline() const;
  bool isGrouped() const;
  const std::vector<event::VipGroup>& groups() const;
  void showRowsSoon();
  void showRows();

  // vip_menus.cpp
  void showListMenu(Point at);
  void showRowMenu(const game_viplist::Row& row, Point at);
  void addOfflineOption(PopupMenu& menu);
  void addGroupedOption(PopupMenu& menu);

  Ref<Widget> askForName(Weak<Widget>& slot, const char* layout, std::function<void()> accept);
  void addVip();
  void addGroup();

  game_viplist::FriendList friends_;
  bool areRowsDue_ = false;
  Weak<Widget> addWindow_, editWindow_, groupWindow_;
};

}  // namespace qn
