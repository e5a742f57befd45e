#pragma once

#include "engine/game/thing.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn::game_interface {

/// The player holds an item and clicks on what to use it with. Any other click ends it.
class Aiming {
 public:
  /// The grabber is an unseen widget of the screen, to which the mouse belongs meanwhile.
  Aiming(Object* owner, Widget& screen, Widget& grabber);

  /// While the player aims already, the item takes the place of the other one. Nothing happens while somebody else,
  /// such as a menu, has the mouse.
  void start(Item& item);
  Item* item() const { return item_.get(); }
  void end();

 private:
  void useAt(Point point);

  Widget *screen_, *grabber_;
  Ref<Item> item_;
  PointerCursor cursor_;
};

}  // namespace qn::game_interface
