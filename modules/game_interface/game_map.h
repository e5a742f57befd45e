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
  bool awaitsRelease_ = false;  // a press that is already answered has no second answer
};

/// The square that a character on this floor means by one that he sees on another: floors are drawn along a diagonal.
Position broughtToFloor(const Position& clicked, int floor);

}  // namespace qn::game_interface
