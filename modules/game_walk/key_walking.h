#pragma once

#include <string_view>

#include "modules/game_walk/held_directions.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The player walks by keys: the arrows and the number pad, and whatever other modules bind. With Ctrl, an arrow or a
/// letter turns him.
///
/// A held key walks on without a pause, at any speed; one that is down for less than 130 ms takes a single step. A key
/// pressed while a step runs or walking is locked is the next step when that ends. A way by click, also to a thing that
/// he uses or takes, ends by a key that is pressed anew: one that is held since before walks on when he is there. A
/// chase goes on when no key is held any more.
class KeyWalking : public Controller {
  OBJECT(KeyWalking)
 public:
  /// When the last walk key went down.
  std::int64_t pressedAt() const { return pressedAt_; }
  /// Binding a combination twice makes it act twice; unbinding removes all that the game screen has bound to it.
  void bindWalkKey(const std::string& key, Direction direction);
  void unbindWalkKey(const std::string& key);
  void bindTurnKey(const std::string& combo, Direction direction);
  void unbindTurnKey(const std::string& combo);
  /// W, A, S and D walk, and turn with Ctrl; Q, E, Z and C go between them. What else is bound to those keys stays.
  void setLettersWalk(bool on);

  /// Asks for a step as a key does: where held keys lead, else in this direction.
  void smartWalk(Direction direction);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  void addWalkKey(Object* owner, const std::string& key, Direction direction);
  void addTurnKey(Object* owner, const std::string& combo, Direction direction);
  void turn(Direction direction, int leastMs);
  /// The present step is over, or walking is allowed again.
  void walkOn();
  void walkOnIn(int ms);
  void lockFor(int ms);
  /// False when it is blocked.
  bool step(Direction direction);
  std::optional<Direction> heldDirection() const;

  game_walk::HeldDirections held_;
  std::int64_t pressedAt_ = 0, turnedAt_ = 0;  // milliseconds of the clock
  bool hasChangedFloor_ = false;   // since the last key went down: it does not lead straight back over the stairs
  std::optional<Direction> next_;  // the latest key that was pressed while he could not walk
  Ref<Event> goingOn_;
  Ref<Object> letters_;  // owns their bindings while they walk
};

namespace game_walk {

/// Whether a square that cannot be walked on still leads to another floor: a hole, or a slope beside which one stands
/// high enough.
bool leadsToOtherFloor(const Position& from, const Position& to);

}  // namespace game_walk

}  // namespace qn
