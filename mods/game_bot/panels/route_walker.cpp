/*
 * Carries out the command that belongs to the focused list entry and then moves the focus on. The
 * entry's place is the index into the commands, so both must have the same order and length. Each
 * run first gives way to the hunt, the player and fights; execute then picks a handler, whose
 * Outcome decides whether the focus moves. A goto leaves hasArrived_ behind, and the wait,
 * function, say and npc commands that follow are skipped while it is false.
 */
#include "mods/game_bot/panels/route_walker.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "mods/game_bot/functions/map_functions.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/hunt.h"

namespace qn::game_bot {
namespace {

using Kind = RouteCommand::Kind;

constexpr int kFarthest = 100, kNearEnough = 2;          // squares
constexpr int kAfterAction = 500, kAfterFailure = 2500;  // milliseconds

/// Of the last three.
Position positionIn(const std::vector<int>& numbers) {
  // Counted from the end because usewith puts the item id in front: 3155,100,200,7 gives the
  // position 100,200,7. There must be at least three numbers.
  const auto end = numbers.end();
  return {fromValue<std::uint16_t>(end[-3]), fromValue<std::uint16_t>(end[-2]), fromValue<std::uint8_t>(end[-1])};
}

}  // namespace

void RouteWalker::setCommands(std::vector<RouteCommand> commands) {
  commands_ = std::move(commands);
  // A wait begun on the former route must not hold up the new one, and its faulty waits may be
  // reported again.
  waitTo_ = 0;
  reportedWaits_.clear();
}

// Five items give 1500 milliseconds. An empty container leaves the time as it was.
void RouteWalker::onContainerOpen(std::size_t items) {
  if (items > 0) lootsUntil_ = set_.now() + 1000 + 100 * static_cast<std::int64_t>(items);
}

// The focus goes to the first label of exactly this name. Arrival is assumed, so the commands
// after the label take effect without a goto before them.
bool RouteWalker::gotoLabel(const std::string& name) {
  const auto label = std::ranges::find_if(
      commands_, [&](const RouteCommand& command) { return command.kind == Kind::Label && command.text == name; });
  if (label == commands_.end()) return false;
  focusEntry(*list_, static_cast<std::size_t>(label - commands_.begin()));
  hasJumped_ = hasArrived_ = true;
  return true;
}

// A fight no longer holds the walker once the hunt is spent, nor does a target whose
// ignoreByWaypoints field is true.
bool RouteWalker::isHeldUp() const {
  const auto isInSight = [](const Creature* other) { return other && creatureInSight(other->creatureId()); };
  const Creature* attacked = session().attackedCreature();
  return character().isWalking() || lootsUntil_ > set_.now() || isInSight(session().followedCreature()) ||
         (isInSight(attacked) && !attacked->field("ignoreByWaypoints").isTrue() && !set_.hunt().isSpent());
}

void RouteWalker::run(const Value& control) {
  if (set_.hunt().leadBack(*list_) || isPlayerLeading(set_)) return;
  if (isPlayerLeading(set_, !set_.hunt().isSpent())) return character().stopAutoWalk();  // he talks
  // Two free runs are needed for one command: the first arms, the second acts and disarms.
  // Anything that blocks in between disarms too, and the count starts over.
  const bool isFree = !isHeldUp(), acts = isFree && isArmed_;
  isArmed_ = isFree && !acts;
  if (!acts) return;

  const Widget* entry = list_->focusedChild();
  // Without a focused entry the position lies past the last command, so this run merely focuses
  // the first one.
  const std::size_t position = entry ? list_->childPosition(entry) : commands_.size();
  if (position >= commands_.size()) return focusEntry(*list_, 0);
  // The start of the route counts as reached, so it may open with a say or a function.
  if (position == 0) hasArrived_ = true;
  const RouteCommand command = commands_[position];  // a function may change the route
  // The function just called may have emptied the route, and the remainder below would then divide
  // by zero.
  if (execute(command, control) == Outcome::Stay || commands_.empty()) return;
  focusEntry(*list_, (position + 1) % commands_.size());
  attempts_ = 0;
}

RouteWalker::Outcome RouteWalker::execute(const RouteCommand& command, const Value& control) {
  switch (command.kind) {
    case Kind::Goto: {
      const auto numbers = command.numbers(3);
      return numbers ? goTo(positionIn(*numbers)) : invalid("goto");
    }
    case Kind::Follow: {
      // When no such creature is found, goTo gets no target: the command is passed over and counts
      // as not arrived.
      const Creature* leader = creatureNamed(command.text);
      return goTo(leader ? std::optional(leader->position()) : std::nullopt);
    }
    case Kind::Use:
    case Kind::UseWith:
      return use(command);
    case Kind::GotoLabel:
      // The jump has already set the focus; moving on would put it back behind this command.
      return gotoLabel(command.text) ? Outcome::Stay : Outcome::MoveOn;
    case Kind::Wait:
      return hasArrived_ ? wait(command.text) : Outcome::MoveOn;
    case Kind::Function:
      return hasArrived_ ? callFunction(command.text, control) : Outcome::MoveOn;
    case Kind::Say:
    case Kind::Npc:
      if (hasArrived_) (command.kind == Kind::Say ? say : sayToNpcs)(command.text);
      break;
    case Kind::Label:
    case Kind::Comment:
      break;
  }
  return Outcome::MoveOn;
}

RouteWalker::Outcome RouteWalker::invalid(const std::string& command) const {
  set_.error("Waypoints: invalid use of " + command + " function");
  return Outcome::MoveOn;
}

RouteWalker::Outcome RouteWalker::goTo(const std::optional<Position>& target) {
  const Position here = character().position();
  // An absent target equals no position, so this is false for it too.
  hasArrived_ = here == target;
  if (!target || target->z != here.z || stepsBetween(here, *target) > kFarthest) return Outcome::MoveOn;
  // When not even the most lenient search finds a way, the goto is given up at once. Arming here
  // lets the next command act in the next free run instead of the one after.
  if (hasArrived_ ||
      !findApproach(here, *target, kFarthest, {{.ignoreCreatures = true, .ignoreNonPathable = true}, 1})) {
    isArmed_ = true;
    return Outcome::MoveOn;
  }
  return attemptWalk(*target, stepsBetween(here, *target));
}

/// Each attempt is less strict than the one before.
RouteWalker::Outcome RouteWalker::attemptWalk(const Position& target, int distance) {
  const auto walk = [&](const Approach& approach) { return autoWalk(target, 2 * distance, approach); };
  // The first attempt is strict. The second and third fall back to ignoring what is not pathable
  // if the strict walk fails.
  if (++attempts_ <= 3) {
    if (!walk({}) && attempts_ > 1 && walk({{.ignoreNonPathable = true}, 1})) set_.delay(kAfterAction);
    return Outcome::Stay;
  }
  if (attempts_ == 4) {
    // If the fourth walk cannot start either, hasArrived_ stays false from goTo and the commands
    // for that place are skipped.
    if (!walk({{.ignoreLastCreature = true, .ignoreNonPathable = true, .allowUnseen = true}, kNearEnough}))
      return Outcome::MoveOn;
    set_.delay(kAfterAction);
    return Outcome::Stay;
  }
  // The fifth attempt walks no more: two squares away passes for arrived, three does not.
  hasArrived_ = isArmed_ = distance <= kNearEnough;
  return Outcome::MoveOn;
}

RouteWalker::Outcome RouteWalker::use(const RouteCommand& command) {
  const bool isWithItem = command.kind == Kind::UseWith;
  const auto numbers = command.numbers(isWithItem ? 4 : 3);
  if (!numbers) return invalid(isWithItem ? "usewith" : "use");
  const Position at = positionIn(*numbers);
  // Things on another floor are not looked for; the command is then passed over without a report.
  const Tile* tile = at.z == character().position().z ? world().tile(at) : nullptr;
  const Thing* thing = tile ? tile->topUseThing() : nullptr;
  if (!thing) return Outcome::MoveOn;
  if (isWithItem)
    WantedItem{fromValue<std::uint16_t>(numbers->front())}.useOn(*thing);
  else
    session().send(request::Use{thing->reference()});
  set_.delay(kAfterAction);
  return Outcome::MoveOn;
}

RouteWalker::Outcome RouteWalker::wait(const std::string& text) {
  const auto now = static_cast<double>(set_.now());
  // A time set through waitUntil is already there and replaces the command's own. Otherwise "1000"
  // begun at 5000 ends at 6000.
  if (waitTo_ == 0) {
    const auto duration = toNumber(trim(text));
    // The route comes round again, so each faulty text is reported once and afterwards skipped
    // silently.
    if (!duration) return reportedWaits_.insert(text).second ? invalid("wait") : Outcome::MoveOn;
    waitTo_ = now + *duration;
  }
  if (now < waitTo_) return Outcome::Stay;
  waitTo_ = 0;
  return Outcome::MoveOn;
}

RouteWalker::Outcome RouteWalker::callFunction(const std::string& text, const Value& control) {
  // Cleared first, so that a jump made before this call is not taken for one of its own.
  hasJumped_ = false;
  try {
    const Value function = set_.compile("return " + text, "function")->call({});
    if (!function.isCallable()) throw WrongKind("a function", function);
    // Anything but true keeps the focus here, and the function is called again later.
    if (!function.callable()->call({&control, 1}).isTrue()) return Outcome::Stay;
  } catch (const std::exception& failure) {
    set_.error(std::string("Waypoints function execution error:\n") + scriptMessage(failure));
    // A failing function does not stall the route: the error is reported, and after the pause the
    // next command follows.
    set_.delay(kAfterFailure);
  }
  return hasJumped_ ? Outcome::Stay : Outcome::MoveOn;
}

}  // namespace qn::game_bot
