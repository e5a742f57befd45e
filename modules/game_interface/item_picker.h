#pragma once

#include <functional>

#include "engine/toolkit/widget.h"
#include "modules/game_interface/crosshair.h"

namespace qn {

class Item;
class Tile;

/// Lets the player pick an item with the crosshair, on the map or in a window. It only reports the pick.
class ItemPicker {
 public:
  /// What was under the pointer when a button came up. Escape counts as the right button beside the screen.
  struct Pick {
    MouseButton button;
    bool isOnScreen = false;
    Tile* tile = nullptr;  // of the map
    Item* item = nullptr;  // of a slot that is not virtual
    bool isSlot = false;   // such a slot, even an empty one
  };

  ItemPicker() = default;
  ItemPicker(const ItemPicker&) = delete;
  ~ItemPicker() { cancel(); }

  /// False while somebody else has the mouse.
  bool start(std::function<void(const Pick&)> picked);
  /// Without calling the callback.
  void cancel();
  bool isPicking() const { return crosshair_.isShown(); }

 private:
  Ref<Widget> grabber_;
  std::optional<MouseButton> pressed_;
  game_interface::Crosshair crosshair_;
};

}  // namespace qn
