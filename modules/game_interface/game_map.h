#pragma once

#include "engine/base/last_seen.h"
#include "engine/toolkit/hand.h"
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
  bool isStillClick(const Rect& widget, Point pressed, Point now) const override;
  bool onDragEnter(Point point) override;
  void onDragLeave(Widget* receiver, Point point) override;
  bool onDrop(Widget& dragged, Point point) override;

 private:
  /// What lay under the pointer when a button went down. It is meant even if it has moved since, or the map has.
  struct Press {
    ThingClick click;
    Thing* moved = nullptr;               // what a drag would take
    std::array<Ref<Thing>, 5> kept = {};  // so that they outlive it
    std::int64_t time = 0;
    int modifiers = 0;
    bool isMeant = true;  // false: what he saw has gone, and nothing else is meant in its place
    /// In classic control, a left click does not ask what stands there.
    bool walksAnyway() const;
    /// What the click is for.
    const Thing* target() const;
    /// Whether all that it has met is still there.
    bool isUnchanged() const;
    /// Whether the click does nothing: something that he may have meant has gone, or he is on another floor.
    bool isVoid() const;
    /// Whether the next press at the same point, which comes soon, is still meant for what this one has changed: the
    /// floor, or a door.
    bool isRepeatedBy(const Press& next) const;
  };
  std::optional<Press> pressAt(Point point, MouseButton button) const;
  bool hasJustDiedAt(Point point) const;
  /// By which the hand may move in a click.
  int shakyReach() const;

  struct Death {
    Position square;
    Creature::Offset offset;  // from there, on its way
  };
  LastSeen<Death> deaths_;
  std::optional<Press> pressed_;  // the latest
  bool awaitsRelease_ = false;    // false once the press was handled, so that its release is not handled again
};

/// Projects a square that is seen on another floor onto this floor: floors are drawn shifted diagonally.
Position projectedToFloor(const Position& clicked, int floor);

}  // namespace qn::game_interface
