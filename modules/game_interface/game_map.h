#pragma once

#include "engine/toolkit/drag_source.h"
#include "engine/view/map_view.h"
#include "modules/game_interface/clicks.h"

namespace qn::game_interface {

/// The map of the game screen, which the player clicks on, drags things from and drops them on.
///
/// A press holds what lies on its square. It is a click until the pointer leaves that square, and then a drag; on bare
/// ground it stays a click. A drop means the square on which it ends.
class GameMap : public MapView, public DragSource {
  OBJECT(GameMap)
 public:
  GameMap();

 protected:
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseRelease(Point point, MouseButton button) override;
  Rect clickArea(Point pressed) const override;
  bool onDragEnter(Point point) override;
  void onDragLeave(Widget* receiver, Point point) override;
  bool onDrop(Widget& dragged, Point point) override;

 private:
  struct Press {
    ThingClick click;
    Position tile;     // on whichever floor
    Ref<Thing> moved;  // what a drag would take
  };
  std::optional<Press> pressAt(Point point, MouseButton button) const;

  std::map<MouseButton, Press> pressed_;
  bool awaitsRelease_ = false;  // false once the press was handled: its release is not handled again
};

/// Projects a square that is seen on another floor onto this floor: floors are drawn shifted diagonally.
Position projectedToFloor(const Position& clicked, int floor);

}  // namespace qn::game_interface
