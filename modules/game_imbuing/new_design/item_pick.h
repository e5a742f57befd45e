#pragma once

#include "modules/game_imbuing/design.h"
#include "modules/game_interface/item_picker.h"

namespace qn::game_imbuing {

/// The player clicks on the item that he wants to imbue, and the server is told.
class ItemPick {
 public:
  /// Its window comes back when a pick does not start, or ends with nothing sent.
  explicit ItemPick(Design& design) : design_(design) {}

  void selectItem();
  bool isPicking() const { return picker_.isPicking(); }
  /// Cancels the pick without notifying anybody.
  void shutdown() { picker_.cancel(); }

 private:
  void onPick(const ItemPicker::Pick& pick);

  Design& design_;
  ItemPicker picker_;
};

}  // namespace qn::game_imbuing
