#pragma once

#include "modules/game_imbuing/design.h"
#include "modules/game_interface/crosshair.h"

namespace qn::game_imbuing {

/// The player clicks on the item that he wants to imbue, and the server is told.
class ItemPick {
 public:
  /// Its window comes back when a pick does not start, or ends with nothing sent.
  explicit ItemPick(Design& design) : design_(design) {}

  void selectItem();
  bool isPicking() const { return pickItem_ && !pickItem_->isDestroyed(); }
  /// Cancels the pick without notifying anybody.
  void shutdown();

 private:
  void onRelease(Point point, MouseButton button);

  Design& design_;
  Ref<Widget> pickItem_;  // has the mouse meanwhile
  game_interface::Crosshair crosshair_;
};

}  // namespace qn::game_imbuing
