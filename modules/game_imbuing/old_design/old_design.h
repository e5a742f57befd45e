#pragma once

#include "modules/game_imbuing/design.h"

namespace qn::game_imbuing {

/// The window of games before 1510: imbuements are chosen in two combo boxes, and may fail unless they are protected.
class OldDesign : public Design {
 public:
  OldDesign() : Design("old_design/imbuing") {}

  void hide() override { close(); }
  void onImbuementItem(const event::ImbuementItem& item) override;

 private:
  void setUp(Widget& window) override;
  void showGold() override;
  void setupTooltipEvents(Widget& control);
  void showSlots();
  void selectSlot(int slot);
  void showOccupied(event::ImbuedSlot slot);
  void showClearingCost();

  void onGroupChange(const std::string& group);
  void onLevelChange(const Value& index);
  /// As far as it is still offered.
  void chooseAgain(const event::Imbuement& chosen, bool isProtected);
  void setProtection(bool on);
  /// The chosen imbuement's sources, gold and chance.
  void showRequirements();
  std::uint64_t price() const;
  bool canApply() const;
  void askToApply();
  void askToClear();

  event::ImbuementItem item_;
  OwnedSources owned_;
  std::optional<event::Imbuement> selectedImbue_;
  std::uint8_t selectedSlot_ = 0;
  bool protection_ = false;
};

}  // namespace qn::game_imbuing
