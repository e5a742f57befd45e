#pragma once

#include "engine/view/item_view.h"

namespace qn::game_inventory {

/// The ten slots of what the character wears. A monk fights with both hands: while his right one is empty, it shows
/// the mirror image of his weapon.
class EquipmentSlots {
 public:
  /// The panels are found by their ids in the view, which the owner keeps.
  EquipmentSlots(Object* owner, Widget& view);

  /// As the local player has it now; empty without one.
  void show(InventorySlot slot);
  void showAll();
  void setFramed(bool on);

 private:
  struct Slot {
    InventorySlot slot;
    Widget* panel;
    ItemView* view;
    Widget* emptyPicture;
  };
  static void show(const Slot& slot);

  std::vector<Slot> slots_;
};

}  // namespace qn::game_inventory
