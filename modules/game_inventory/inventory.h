#pragma once

#include <memory>

#include "modules/game_mainpanel/main_column_panel.h"

namespace qn {

namespace game_inventory {
class CombatControls;
class EquipmentSlots;
}  // namespace game_inventory

/// The panel of the main column with what the character wears, his soul and free capacity, and the combat controls.
/// Shrunk, it does without the slots.
class Inventory : public MainColumnPanel {
  OBJECT(Inventory)
 public:
  Inventory();
  ~Inventory() override;

  /// Room for the icons of the character's states, 9 by 9, in the full and in the shrunk view. Others fill it.
  Widget& iconsPanelOn() const { return fullView().find("icons"); }
  Widget& iconsPanelOff() const { return shrunkView().find("icons"); }

  /// Those of both views. Whoever keeps the blessings gives them their icon and their tooltip.
  std::vector<Widget*> blessingsButtons() const { return ui().descendantsById("blessings"); }
  /// Of the view that is shown.
  Widget& blessingsButton() const { return currentView().find("blessings"); }
  Signal<"onBlessingsClick"> blessingsClicked;
  /// Frames the slots while the adventurer's blessing lasts.
  void toggleAdventurerStyle(bool hasBlessing);

  /// All slots anew.
  void reloadInventory();
  /// Shrinks the panel, or back.
  void changeInventorySize();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;

 private:
  Widget& fullView() const { return ui().find("onPanel"); }
  Widget& shrunkView() const { return ui().find("offPanel"); }
  Widget& currentView() const { return isShrunk_ ? shrunkView() : fullView(); }
  void onInventoryChange(InventorySlot slot);
  void showSoul();
  void showCapacity();
  void showView();
  /// Of more than there is room for, the last ones become a number whose tooltip names them.
  static void countHiddenIcons(const Widget& view);

  std::unique_ptr<game_inventory::EquipmentSlots> slots_;
  std::unique_ptr<game_inventory::CombatControls> controls_;
  bool isShrunk_ = false;
};

}  // namespace qn
