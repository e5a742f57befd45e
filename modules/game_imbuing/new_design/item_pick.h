#pragma once

#include "modules/game_interface/crosshair.h"

namespace qn::game_imbuing {

/// The player clicks on the item that he wants to imbue, and the server is told.
class ItemPick {
 public:
  /// `failed` runs when a pick does not start, or ends with nothing sent.
  explicit ItemPick(std::function<void()> failed) : failed_(std::move(failed)) {}

  void selectItem();
  /// Without a word to anybody.
  void shutdown();

 private:
  void onRelease(Point point, MouseButton button);

  std::function<void()> failed_;
  Ref<Widget> pickItem_;  // has the mouse meanwhile
  game_interface::Crosshair crosshair_;
};

}  // namespace qn::game_imbuing
