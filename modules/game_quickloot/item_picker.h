#pragma once

#include "engine/game/thing.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn::game_quickloot {

/// A crosshair with which the player points at an item, in a slot or on the map. Any release of a button ends it.
class ItemPicker {
 public:
  struct Choice {
    bool isMade = false;  // a left click on a slot or a square, which may be empty
    Ref<Item> item;
  };

  /// False, and nothing happens, while somebody has the mouse.
  bool start(Object* owner, std::function<void(const Choice&)> chosen);
  /// Without a choice.
  void end();

 private:
  Ref<Widget> mouseGrabberWidget_;
  PointerCursor cursor_;
};

}  // namespace qn::game_quickloot
