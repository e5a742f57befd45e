#pragma once

#include "engine/view/map_view.h"

namespace qn::game_interface {

/// The map of the game screen, which the player clicks on, drags things from and drops them on.
class GameMap : public MapView {
  OBJECT(GameMap)
 public:
  GameMap();

 protected:
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseRelease(Point point, MouseButton button) override;
  bool onDragEnter(Point point) override;
  void onDragLeave(Widget* receiver, Point point) override;
  bool onDrop(Widget& dragged, Point point) override;

 private:
  bool awaitsRelease_ = false;  // false once the press was handled, so that its release is not handled again
};

/// Projects a square that is seen on another floor onto this floor: floors are drawn shifted diagonally.
Position projectedToFloor(const Position& clicked, int floor);

}  // namespace qn::game_interface
