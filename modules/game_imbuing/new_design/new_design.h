#pragma once

#include "modules/game_imbuing/new_design/imbuement_choice.h"
#include "modules/game_imbuing/new_design/item_pick.h"

namespace qn::game_imbuing {

/// The window of newer games. It shows one of four panels: the choice between an item and a scroll, a blank scroll, an
/// item's empty slot, or an occupied one.
class NewDesign : public Design {
 public:
  NewDesign();
  void destroy() override;

  void onOpenImbuingWindow();
  void onImbuementItem(const event::ImbuementItem& item) override;
  void onImbuementScroll(const event::ImbuementScroll& scroll);

  void onSelectItem();
  void onSelectScroll();
  void onItemSlot(Widget& button);
  void onItemBaseType(const std::string& buttonId) { itemChoice_.selectBaseType(buttonId); }
  void onScrollBaseType(const std::string& buttonId) { scrollChoice_.selectBaseType(buttonId); }

 private:
  void setUp(Widget& window) override;
  void showGold() override;
  void toggleMenu(std::string_view panelId);
  /// The item and its slots, at the head of a panel.
  void showItem(Widget& panel);
  void selectSlot(int slot);
  void showOccupied(event::ImbuedSlot slot);
  void showClearingCost();
  void askToClear();

  event::ImbuementItem item_;
  std::uint8_t selectedSlot_ = 0;
  ImbuementChoice itemChoice_, scrollChoice_;
  ItemPick selection_;
};

}  // namespace qn::game_imbuing
