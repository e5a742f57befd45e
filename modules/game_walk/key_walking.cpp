/*
 * Turns walk and turn keys into requests to the server. A new press goes to smartWalk, which notes
 * the direction in next_ and calls walkOn. That also runs when a step ends, when the server
 * answers and when a lock is over, and it chooses between the noted direction and the held keys.
 * step then checks the square, sends the request and may move the character ahead of the answer.
 * Refusals, teleports, turns and interrupted ways lock walking for a while, and one shared timer
 * calls walkOn afterwards.
 */
#include "modules/game_walk/key_walking.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/keyboard.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_joystick/joystick.h"
#include "modules/game_walk/walk_keys.h"
#include "modules/gamelib/server_key.h"

namespace qn {

using namespace game_walk;

namespace {

// Milliseconds.

/// A key that is down for no longer than this takes one step. A fast character's step is over sooner, and one tap would
/// take him two squares.
constexpr int kTap = 130;
constexpr int kAfterRefusal = 50, kAfterAutoWalk = 50;
// The first is for a key that goes down, the second for one that is held, which turns less often.
constexpr int kBetweenTurns = 50, kBetweenHeldTurns = 150;
constexpr int kBetweenPresses = 200;

constexpr int kClimbableHeight = 3;  // things that lift what stands on them

Widget& screen() { return needed(loaded<GameInterface>()).rootPanel(); }

}  // namespace

Class& KeyWalking::type() {
  static Class c = Class::of<KeyWalking>("KeyWalking", Controller::type())
                       .property("WalkController", [](KeyWalking& self) { return &self; })
                       .operation("bindWalkKey", &KeyWalking::bindWalkKey)
                       .operation("unbindWalkKey", &KeyWalking::unbindWalkKey)
                       .operation("bindTurnKey", &KeyWalking::bindTurnKey)
                       .operation("unbindTurnKey", &KeyWalking::unbindTurnKey)
                       .operation("smartWalk", &KeyWalking::smartWalk);
  return c;
}

MODULE(game_walk, KeyWalking, 1020)

void KeyWalking::onInit() {
  if (!loaded<GameInterface>()) throw std::runtime_error("there is no game screen whose keys could walk");
  screen().setKeyRepeatDelay(kBetweenPresses);
  for (const auto& [key, direction] : kWalkKeys) bindWalkKey(key, direction);
  for (const auto& [combo, direction] : kTurnKeys) bindTurnKey(combo, direction);
  keybind().holders.add(this, "walking", 2, {moves, tr("This key moves the character."), tr("Walking")});
}

void KeyWalking::onTerminate() {
  // The keys are bound to the game screen's widget. When that module is gone, there is nothing
  // left to unbind from.
  if (!loaded<GameInterface>()) return;
  for (const auto& [key, direction] : kWalkKeys) unbindWalkKey(key);
  for (const auto& [combo, direction] : kTurnKeys) unbindTurnKey(combo);
}

void KeyWalking::onGameStart() {
  LocalPlayer* player = session().localPlayer();
  connect(phase(), player->walkFinished, [this] { walkOn(); });
  // Where he was too far ahead of the server, its answer lets him go on.
  connect(phase(), player->walked, [this] { walkOn(); });
  connect(phase(), player->walkCancelled, [this] { lockFor(kAfterRefusal); });
  connect(phase(), player->teleported,
          [this](const std::optional<Position>& now, const std::optional<Position>& before) {
            if (!now || !before) return;
            hasChangedFloor_ = now->z != before->z;
            // Stairs, with one floor and a square or so, are not far: a key noted meanwhile
            // remains the next step. After three squares or two floors it is dropped, and the
            // other delay holds.
            const bool isFar = stepsBetween(*now, *before) >= 3 || std::abs(now->z - before->z) >= 2;
            if (isFar) next_.reset();
            lockFor(isFar ? options().walkTeleportDelay : options().walkStairsDelay);
          });
  if (auto* joystick = loaded<Joystick>())
    joystick->setListener([](Direction direction, bool) { session().send(request::Walk{direction}); });
  session().setFeature(Feature::GameForceFirstAutoWalkStep, !isOfficialServer());
}

void KeyWalking::onGameEnd() {
  held_.releaseAll();
  next_.reset();
}

// Keys

void KeyWalking::bindWalkKey(const std::string& key, Direction direction) { addWalkKey(this, key, direction); }
void KeyWalking::bindTurnKey(const std::string& combo, Direction direction) { addTurnKey(this, combo, direction); }

void KeyWalking::setLettersWalk(bool on) {
  // Without this, switching on twice would bind each letter twice, and it would act twice.
  if (on == bool(letters_)) return;
  if (!on) {
    held_.releaseAll();  // the release of a letter key would not arrive
    // The bindings belong to this object and end with it, so other bindings of the same letters
    // stay.
    return std::exchange(letters_, nullptr)->destroy();
  }
  const CodeOwnerScope own(this);
  letters_ = make<Object>();
  for (const auto& [key, direction] : kWalkLetters) addWalkKey(letters_.get(), key, direction);
  for (const auto& [combo, direction] : kTurnLetters) addTurnKey(letters_.get(), combo, direction);
}

// The press handler runs for the first press, with heldMs 0, and for every repeat. Only the first
// goes through smartWalk and so ends a chase or a way by click; a repeat merely tries to walk on.
void KeyWalking::addWalkKey(Object* owner, const std::string& key, Direction direction) {
  const std::string combo = canonicalKeyCombo(key);
  keyboard().bindKeyUp(
      owner, key, [this, direction] { held_.release(direction); }, screen(), true);
  keyboard().bindKeyPress(
      owner, key,
      [this, combo, direction](int, int heldMs) {
        // A combination that is a hotkey belongs to the hotkey and does not walk.
        if (keybind().isHotkey(combo)) return;
        const bool isNew = heldMs == 0;
        if (isNew || !held_.has(direction)) held_.press(direction);  // it may have gone down under another window
        if (!isNew) return walkOn();                                 // the obstacle may be gone
        pressedAt_ = clockMillis();
        // Must come before smartWalk: its step would otherwise still refuse a square that changes
        // the floor.
        hasChangedFloor_ = false;
        smartWalk(direction);
      },
      screen());
}

void KeyWalking::unbindWalkKey(const std::string& key) {
  keyboard().unbindKeyDown(key, screen());
  keyboard().unbindKeyUp(key, screen());
  keyboard().unbindKeyPress(key, screen());
}

void KeyWalking::addTurnKey(Object* owner, const std::string& combo, Direction direction) {
  keyboard().bindKeyDown(
      owner, combo, [this, direction] { turn(direction, kBetweenTurns); }, screen());
  keyboard().bindKeyPress(
      owner, combo, [this, direction] { turn(direction, kBetweenHeldTurns); }, screen());
}

// Turn keys use key down and key press, and unbindWalkKey removes both.
void KeyWalking::unbindTurnKey(const std::string& combo) { unbindWalkKey(combo); }

static bool isOpen(Direction direction) {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return true;
  const Position from = player->drawnPosition(), to = stepped(from, direction);
  const Tile* tile = world().tile(to);
  return (tile && tile->isWalkable(true)) || leadsToOtherFloor(from, to);
}

/// He may press the next key a moment before the corner: until then, the others lead on.
std::optional<Direction> KeyWalking::heldDirection() const {
  const auto wanted = held_.direction(options().smartWalk);
  // He runs South along a wall and already presses East. East is blocked, so the newest held key
  // that is open leads: South. When none is open, the wanted one is returned and step decides.
  if (!wanted || isOpen(*wanted)) return wanted;
  const auto other = std::ranges::find_if(held_.all(), isOpen);
  return other == held_.all().end() ? wanted : *other;
}

// Walking

void KeyWalking::smartWalk(Direction direction) {
  LocalPlayer* player = session().localPlayer();
  if (!player || session().isDead()) return;
  // walkOn drops the noted direction while a creature is followed, so the chase has to end first.
  if (session().followedCreature()) session().follow(nullptr);
  next_ = direction;
  if (player->isAutoWalking() || player->isFetching() || player->isWalkedByServer()) {
    session().send(request::StopWalk());
    session().walkAsked();  // no step yet, but the player has taken over
    // walkOn below finds walking locked and leaves next_ alone; the timer takes it up when the
    // lock ends.
    lockFor(player->stepDuration(direction) + kAfterAutoWalk);
  }
  walkOn();
  // Still noted means that no step was tried yet. The press counts as the player's hand all the
  // same; a step that is sent notes it by itself.
  if (next_) needed(loaded<GameInterface>()).noteHand();
}

void KeyWalking::walkOn() {
  const LocalPlayer* player = session().localPlayer();
  // Returns before next_ is taken, so a key pressed during a step or a lock is kept until he can
  // walk.
  if (!player || session().isDead() || !player->canWalk()) return;
  const auto tapped = std::exchange(next_, std::nullopt);
  if (player->isAutoWalking() || player->isFetching() || session().followedCreature()) return;  // he has clicked since
  // A key that is already up again gets its one step before the held ones. If it is still down,
  // heldDirection decides, as it may join with another key to a diagonal.
  if (tapped && !held_.has(*tapped) && step(*tapped)) return;
  const auto held = heldDirection();
  if (!held) return;
  const std::int64_t heldFor = clockMillis() - pressedAt_;
  // With steps of 100 ms, the first one ends when the key has been down for 100 ms. walkOn then
  // comes again 30 ms later and steps only if the key is still held.
  if (!tapped && heldFor < kTap) return walkOnIn(static_cast<int>(kTap - heldFor));
  step(*held);
}

void KeyWalking::walkOnIn(int ms) {
  // One timer at most: the latest call replaces the one before, so an older one cannot come in
  // between.
  if (goingOn_) goingOn_->cancel();
  goingOn_ = scheduleEvent(
      phase(), [this] { walkOn(); }, ms);
}

void KeyWalking::lockFor(int ms) {
  LocalPlayer* player = session().localPlayer();
  if (!player) return;
  player->lockWalk(ms);
  // The end of the lock is read back from the player, and one millisecond more puts walkOn past
  // it.
  walkOnIn(static_cast<int>(player->walkLockedUntil() - clockMillis()) + 1);
}

bool KeyWalking::step(Direction direction) {
  LocalPlayer& player = needed(session().localPlayer());
  const Position from = player.drawnPosition(), to = stepped(from, direction);
  const bool walksAhead = session().hasFeature(Feature::GameAllowPreWalk);
  const Tile* tile = world().tile(to);
  const bool isFree = tile && tile->isWalkable();
  // Only where the client walks ahead does it judge the square itself; elsewhere the request goes
  // out and the server decides.
  if (walksAhead && !isFree && !leadsToOtherFloor(from, to)) return false;
  // Right after stairs a held key does not take him onto another square that changes the floor. A
  // tap that is released already may, and so may a new press.
  if (hasChangedFloor_ && heldDirection() && tile && tile->hasFloorChange()) return false;
  if (!session().send(request::Walk{direction})) return false;
  // A hole or slope is asked for but not walked ahead, since the step ends on another floor.
  if (walksAhead && isFree) player.preWalk(direction);
  needed(loaded<GameInterface>()).noteHand();
  return true;
}

void KeyWalking::turn(Direction direction, int leastMs) {
  LocalPlayer* player = session().localPlayer();
  if (!player || (player->isWalking() && player->direction() == direction)) return;
  // A turn replaces the noted step, even when it comes too early to be sent itself.
  next_.reset();
  // After a turn at 1000, a held key turns again from 1151 on, a new press from 1051 on.
  if (turnedAt_ + leastMs >= clockMillis()) return;
  session().send(request::Turn{direction});
  turnedAt_ = clockMillis();
  lockFor(options().walkTurnDelay);
}

bool game_walk::leadsToOtherFloor(const Position& from, const Position& to) {
  const auto tileAt = [](const Position& at, int floors) {
    return world().tile({at.x, at.y, static_cast<std::uint8_t>(at.z + floors)});
  };
  // Floors are counted downwards, so below is z + 1. The limits keep the narrow z from wrapping,
  // as 0 - 1 would give 255.
  const Tile *below = to.z < kLowestFloor ? tileAt(to, 1) : nullptr, *above = to.z > 0 ? tileAt(to, -1) : nullptr;
  // Downwards, the square below must be walkable and either piled high enough or change the floor
  // itself. Upwards, what counts is the pile on which he stands now.
  if (below && below->isWalkable() && (below->hasElevation(kClimbableHeight) || below->hasFloorChange())) return true;
  const Tile* here = world().tile(from);
  return above && above->isWalkable() && here && here->hasElevation(kClimbableHeight);
}

}  // namespace qn
