#include "modules/game_walk/key_walking.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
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
constexpr int kTap = 130;  // a key press shorter than this is one step, however fast the character is
constexpr int kAfterTurnKey = 200, kAfterRefusal = 50, kAfterAutoWalk = 50;
constexpr int kBetweenTurns = 50, kBetweenHeldTurns = 150;
constexpr int kBetweenPresses = 200;
constexpr int kKeyAfterClick = 500;  // one that is held for longer after a click on the map means to walk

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
  connect(this, screen().focusChanged, [this] {
    if (!held_.isEmpty()) releasedAt_ = clockMillis();  // he may run on
    held_.releaseAll();
  });
  keybind().holders.add(this, "walking", 2, {moves, tr("This key moves the character.")});
}

void KeyWalking::onTerminate() {
  if (!loaded<GameInterface>()) return;
  for (const auto& [key, direction] : kWalkKeys) unbindWalkKey(key);
  for (const auto& [combo, direction] : kTurnKeys) unbindTurnKey(combo);
}

void KeyWalking::onGameStart() {
  LocalPlayer* player = session().localPlayer();
  connect(phase(), player->walkFinished, [this] { walkOn(); });
  // Where he was too far ahead of the server, its answer lets him go on.
  connect(phase(), player->walked, [this, player] {
    if (player->canWalk()) walkOn();
  });
  connect(phase(), player->walkCancelled, [this](LocalPlayer&, Direction refused) {
    pauseFor(kAfterRefusal, refused == Direction::Invalid ? Pressed::Dropped : Pressed::Kept);
  });
  connect(phase(), player->teleported,
          [this](const std::optional<Position>& now, const std::optional<Position>& before) {
            if (!now || !before) return;
            hasChangedFloor_ = now->z != before->z;
            const bool isFar = stepsBetween(*now, *before) >= 3 || std::abs(now->z - before->z) >= 2;
            if (isFar)
              pauseFor(options().walkTeleportDelay);
            else
              pauseFor(options().walkStairsDelay, Pressed::Kept);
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
  if (on == bool(letters_)) return;
  if (!on) {
    held_.releaseAll();  // the release of a letter key would not arrive
    return std::exchange(letters_, nullptr)->destroy();
  }
  const CodeOwnerScope own(this);
  letters_ = make<Object>();
  for (const auto& [key, direction] : kWalkLetters) addWalkKey(letters_.get(), key, direction);
  for (const auto& [combo, direction] : kTurnLetters) addTurnKey(letters_.get(), combo, direction);
}

void KeyWalking::addWalkKey(Object* owner, const std::string& key, Direction direction) {
  const std::string combo = canonicalKeyCombo(key);
  keyboard().bindKeyDown(
      owner, key,
      [this, combo, direction] {
        if (!isHotkey(combo)) press(direction);
      },
      screen(), true);
  keyboard().bindKeyUp(
      owner, key,
      [this, direction] {
        if (held_.has(direction)) releasedAt_ = clockMillis();
        held_.release(direction);
      },
      screen(), true);
  keyboard().bindKeyPress(
      owner, key,
      [this, combo, direction] {
        if (isHotkey(combo)) return;
        // A held key retries, since the obstacle may be gone. Not during a step, where the retry could outlast the key
        // press.
        const LocalPlayer* player = session().localPlayer();
        const bool isRepeat = clockMillis() != pressedAt_;
        // It went down under another window, or with Shift.
        if (isRepeat && !held_.has(direction)) {
          held_.press(direction);
          isPressNew_ = true;
        }
        if (!isRepeat || !player || player->canWalk()) walk(direction);
      },
      screen());
}

void KeyWalking::unbindWalkKey(const std::string& key) {
  keyboard().unbindKeyDown(key, screen());
  keyboard().unbindKeyUp(key, screen());
  keyboard().unbindKeyPress(key, screen());
}

void KeyWalking::press(Direction direction) {
  held_.press(direction);
  isPressNew_ = true;
  pressedAt_ = clockMillis();
  hasChangedFloor_ = false;
}

void KeyWalking::addTurnKey(Object* owner, const std::string& combo, Direction direction) {
  keyboard().bindKeyDown(
      owner, combo, [this, direction] { turn(direction, kBetweenTurns); }, screen());
  keyboard().bindKeyPress(
      owner, combo, [this, direction] { turn(direction, kBetweenHeldTurns); }, screen());
  keyboard().bindKeyUp(
      owner, combo,
      [this] {
        if (turnedAt_ > pressedAt_) pauseFor(kAfterTurnKey);  // not if he has walked since the turn
      },
      screen());
}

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
  if (!wanted || isOpen(*wanted)) return wanted;
  const auto other = std::ranges::find_if(held_.all(), isOpen);
  return other == held_.all().end() ? wanted : *other;
}

// Walking

void KeyWalking::smartWalk(Direction direction) {
  if (keyboard().modifiers() != 0) return;
  isPressNew_ = true;
  walk(direction);
}

void KeyWalking::walk(Direction direction) {
  step(heldDirection().value_or(direction));
  if (next_) next_ = direction;
}

void KeyWalking::walkOn() {
  const LocalPlayer* player = session().localPlayer();
  const auto next = std::exchange(next_, std::nullopt);
  const auto held = heldDirection();
  if (held && !next) {
    const std::int64_t heldFor = clockMillis() - pressedAt_;
    if (heldFor < kTap) return pauseFor(static_cast<int>(kTap - heldFor), Pressed::Kept);
    if (player && !player->canWalk()) return;  // the key may be up by the time he can
  }
  if (next && !held_.has(*next) && (!held || isOpen(*next)))
    step(*next);  // it was tapped
  else if (held)
    step(*held);
}

void KeyWalking::pauseFor(int ms, Pressed pressed) {
  LocalPlayer* player = session().localPlayer();
  if (!player) return;
  player->lockWalk(ms);
  if (pressed == Pressed::Kept)
    keptUntil_ = clockMillis() + ms;
  else
    next_.reset();
  if (goingOn_) goingOn_->cancel();
  goingOn_ = scheduleEvent(
      phase(), [this] { walkOn(); }, player->walkLockedUntil() - clockMillis() + 1);
}

void KeyWalking::step(Direction direction) {
  LocalPlayer* player = session().localPlayer();
  if (!player || session().isDead() || (player->isWalkLocked() && clockMillis() >= keptUntil_)) return next_.reset();
  GameInterface& game = needed(loaded<GameInterface>());
  // A key that is still down since before his click is about to go up: it does not end the way there.
  const bool isLeftOver = !std::exchange(isPressNew_, false) && clockMillis() - game.lastManualWalk < kKeyAfterClick;
  if (isLeftOver && (player->isAutoWalking() || player->isFetching())) return;
  if (session().followedCreature()) session().follow(nullptr);
  if (player->isAutoWalking() || player->isWalkedByServer()) {
    session().send(request::StopWalk());
    session().walkAsked();  // no step yet, but the player has taken over
    game.noteHand();
    return pauseFor(player->stepDuration(direction) + kAfterAutoWalk);
  }
  if (!player->canWalk()) {
    next_ = direction;
    return game.noteHand();
  }
  next_.reset();

  const Position from = player->drawnPosition(), to = stepped(from, direction);
  const bool walksAhead = session().hasFeature(Feature::GameAllowPreWalk);
  const Tile* tile = world().tile(to);
  const bool isFree = tile && tile->isWalkable();
  if (walksAhead && !isFree && !leadsToOtherFloor(from, to)) return;
  if (hasChangedFloor_ && heldDirection() && tile && tile->hasFloorChange()) return;
  if (!session().send(request::Walk{direction})) return;
  if (walksAhead && isFree) player->preWalk(direction);
  game.noteHand();
}

void KeyWalking::turn(Direction direction, int leastMs) {
  LocalPlayer* player = session().localPlayer();
  if (!player || (player->isWalking() && player->direction() == direction)) return;
  next_.reset();
  if (turnedAt_ + leastMs >= clockMillis()) return;
  session().send(request::Turn{direction});
  turnedAt_ = clockMillis();
  pauseFor(options().walkTurnDelay);
}

bool game_walk::leadsToOtherFloor(const Position& from, const Position& to) {
  const auto tileAt = [](const Position& at, int floors) {
    return world().tile({at.x, at.y, static_cast<std::uint8_t>(at.z + floors)});
  };
  const Tile *below = to.z < kLowestFloor ? tileAt(to, 1) : nullptr, *above = to.z > 0 ? tileAt(to, -1) : nullptr;
  if (below && below->isWalkable() && (below->hasElevation(kClimbableHeight) || below->hasFloorChange())) return true;
  const Tile* here = world().tile(from);
  return above && above->isWalkable() && here && here->hasElevation(kClimbableHeight);
}

}  // namespace qn
