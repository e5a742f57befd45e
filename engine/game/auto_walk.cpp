// Where the server leads the character: along ways that were clicked or come from a script, and to what he reaches for.

#include <cmath>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/loot.h"

namespace qn {
namespace {

// Milliseconds.
constexpr int kStepEnd = 20;       // by which the next step may be asked for before the present one ends
constexpr int kAfterStairs = 100;  // until the other floor is seen, and the way goes on

constexpr int kLongestPath = 1000;  // steps
constexpr int kMostOtherWays = 3;   // after refused steps

/// Around fields; through them only if he stands in one and there is no other way.
std::optional<std::vector<Direction>> findWay(const Position& from, const Position& to) {
  if (from.z != to.z) return world().findStairs(from, to);
  PathOptions options{.ignoreLastCreature = true};
  auto way = world().findPath(from, to, kLongestPath, options);
  const Tile* tile = world().tile(from);
  if (way || !tile || tile->isPathable()) return way;
  options.ignoreNonPathable = true;
  return world().findPath(from, to, kLongestPath, options);
}

}  // namespace

bool LocalPlayer::autoWalkTo(const Position& destination) {
  refusals_ = 0;
  return walkOnTo(destination);
}

bool LocalPlayer::walkOnTo(Position to) {
  forgetDestination();
  const Position from = drawnPosition();
  if (from == to && !isLed()) return true;
  const Tile* goal = world().tile(to);
  if (from.z == to.z && stepsBetween(from, to) == 1 && goal && goal->isTakenByOthers()) return true;
  pingedBeforeWay_ = session().measurePing();
  if (from == to) {
    // He is led past it. The answer to the stop tells where he stands, and he comes back.
    session().send(request::StopWalk());
  } else {
    auto way = refusals_ <= kMostOtherWays ? findWay(from, to) : std::nullopt;
    if (!way || !session().send(request::AutoWalk{std::move(*way), from})) {
      autoWalkFailed(*this);
      return false;
    }
  }
  destination_ = to;
  return true;
}

void LocalPlayer::takeOtherWay() {
  ++refusals_;
  if (destination_) walkOnTo(*destination_);
}

void LocalPlayer::on(const event::Teleport& teleport) {
  openSteps_.clear();
  askedSteps_ = 0;
  const auto to = std::exchange(destination_, std::nullopt);
  teleported(*this, teleport.newPos, teleport.oldPos);
  const auto floorsLeft = [&](const Position& from) { return std::abs(from.z - to->z); };
  if (to && teleport.newPos && floorsLeft(*teleport.newPos) < floorsLeft(teleport.oldPos))
    goingOn_ = scheduleEvent(
        this, [this, to] { autoWalkTo(*to); }, kAfterStairs);
}

void LocalPlayer::stopAutoWalk() {
  const bool wasLed = isLed();
  forgetDestination();
  if (wasLed) session().send(request::StopWalk());
}

void LocalPlayer::forgetDestination() {
  destination_.reset();
  if (goingOn_) goingOn_->cancel();
}

void LocalPlayer::setLead(Lead lead) {
  forgetDestination();
  lead_ = std::move(lead);
}

bool LocalPlayer::isOnNewWay() const { return session().hasRead(pingedBeforeWay_); }

void LocalPlayer::asked(const request::AutoWalk& walk) {
  const bool isStepping = !isLed() && isWalking() && !isWalkedByServer();
  setLead({.way = {walk.directions.begin(), walk.directions.end()}});
  if (!session().hasFeature(Feature::GameAllowPreWalk)) return;
  if (!isStepping) return beginWay(walk.startPos);
  // The way begins where his own step ends.
  const auto beginLater = [this, from = walk.startPos] {
    beginWay(from);
    if (isPreWalking()) session().autoWalkAsked();  // a map that stands still is drawn again
  };
  goingOn_ = scheduleEvent(this, beginLater, nextStepAt_ + kStepEnd - clockMillis());
}

void LocalPlayer::beginWay(const Position& from) {
  if (lead_.way.empty() || from != drawnPosition() || !isReady()) return;
  const Direction direction = lead_.way.front();
  const Tile* next = world().tile(stepped(from, direction));
  if (!next || !next->isWalkable()) return;
  const int duration = ownStepDuration(direction);
  preWalk(direction);
  // The server's word of the second step is a ping late: he walks more slowly until then, and need not stop.
  if (lead_.way.size() > 1) startStep(drawnPosition(), duration + session().ping().value_or(0));
}

void LocalPlayer::asked(const request::StopWalk&) {
  if (isLed() && isPreWalking()) {
    // No other step of the way follows for which this one would have to be slow.
    const auto [x, y] = walkOffset();
    const double left = std::max(std::abs(x), std::abs(y));
    startStep(drawnPosition(), static_cast<int>(ownStepDuration(direction()) * left));
  }
  setLead({});
}

void LocalPlayer::asked(const request::QuickLoot& loot) {
  if (loot.thing) reachFor(*loot.thing);
}

void LocalPlayer::reachFor(const ThingRef& thing) {
  if (!thing.pos.isOnMap() || stepsBetween(position(), thing.pos) <= 1) return;
  const Thing* found = session().find(thing);
  setLead({.thing = thing.pos, .isFetched = found && !found->has(ThingAttribute::Ground)});
}

void LocalPlayer::reachForTarget(const ThingRef& target) {
  if (!isLed() && !target.creatureId && target.pos.isOnMap() && stepsBetween(position(), target.pos) > 1)
    lead_.thing = target.pos;
}

}  // namespace qn
