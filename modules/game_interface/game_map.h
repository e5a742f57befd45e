#pragma once

#include "engine/base/last_seen.h"
#include "engine/toolkit/drag_source.h"
#include "engine/view/map_view.h"
#include "modules/game_interface/clicks.h"

namespace qn::game_interface {

/// The map of the game screen, which the player clicks on, drags things from and drops them on.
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
  /// What he saw under the pointer when a button went down. It is meant even if it has moved since, or the map has.
  struct Press {
    ThingClick click;
    Thing* moved = nullptr;               // what a drag would take
    std::array<Ref<Thing>, 5> kept = {};  // so that they outlive it
    Position tile;                        // on whichever floor
    int squareWidth = 0;                  // on the screen
    std::int64_t time = 0;
    bool hasLostThing = false;      // from that square, just before or since: he may not have seen it yet
    bool isClick = true;            // else only a drag means it
    const Thing* target = nullptr;  // of the click, once it is answered
  };
  Press pressOn(const Position& tile, Point point, MouseButton button, Creature* creature) const;
  std::optional<Press> pressAt(Point point, MouseButton button, Creature* creature) const;
  /// The one under the point, or that has died there just before his hand arrived.
  Creature* creatureAimedAt(Point point) const;
  /// Whether this press, one of several quick ones at the same point, is still for what the first click has changed.
  bool isForFirstClick(const Press& next) const;

  struct Death {
    Ref<Creature> creature;
    Creature::Offset offset;  // from its square, on its way
  };
  LastSeen<Death> deaths_;
  struct Loss {
    Position tile;
    std::int64_t time;
  };
  std::vector<Loss> losses_;                 // the latest
  std::int64_t arrivedAt_ = 0;               // on this floor
  std::optional<Press> pressed_, answered_;  // the latest, and the latest that was a click
  bool awaitsRelease_ = false;               // false once the press was handled: its release is not handled again
};

/// Projects a square that is seen on another floor onto this floor: floors are drawn shifted diagonally.
Position projectedToFloor(const Position& clicked, int floor);

}  // namespace qn::game_interface
