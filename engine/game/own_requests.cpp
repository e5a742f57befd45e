// What this client's own requests change on its side, before the server answers.

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/game/container_asked.h"
#include "engine/game/session.h"
#include "engine/game/slot_requests.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"
#include "engine/protocol/messages/loot.h"

namespace qn {
namespace {

constexpr int kStepEnd = 20;  // milliseconds by which the next step may be asked for before the present one ends

// What a request means by the members that name slots, and their names of now. False for a thing that has gone: the
// request means nothing any more.

Ref<Item> meantBy(const ThingRef& slot) {
  Item* item = itemIn(slot.pos);
  return item && item->id() == slot.itemId ? item : nullptr;
}
bool renew(ThingRef& slot, const Ref<Item>& item) {
  if (item) slot = item->reference();
  return !item || session().isInPlace(*item);
}

MeantPlace meantBy(const Position& slot) { return MeantPlace(slot); }
bool renew(Position& slot, const MeantPlace& place) {
  slot = place.now();
  return true;
}

const Position& placeIn(const ThingRef& named) { return named.pos; }
const Position& placeIn(const Position& named) { return named; }

/// The slot that must still hold the same thing when the server reads it; none when it holds nothing.
Position neededSlot(const ThingRef& slot) { return meantBy(slot) ? slot.pos : Position(); }
Position neededSlot(const Position& slot) { return itemIn(slot) ? slot : Position(); }

/// The order of those that wait: uses, then moves, which change the slots for all others, then what shows another page.
enum class Turn { Use, Move, Page };

/// What is used in a fight does not wait for loot, which mostly joins what lies there already.
bool mayChange(const SlotRequests& others, const Position& slot, Turn turn) {
  return others.mayChange(slot) || (turn == Turn::Move && others.mayGetLoot(slot));
}

/// False when it waits, or is dropped. `named` are the members that name slots.
template <class Request, class... Named>
bool isCertain(SlotRequests& others, const Request& request, Turn turn, Named Request::*... named) {
  if ((others.isTurning(placeIn(request.*named)) || ...)) return false;
  if (!(mayChange(others, neededSlot(request.*named), turn) || ...) && !(turn != Turn::Use && others.isWaiting()))
    return true;
  constexpr int kMostSlots = 1 << 16;
  const int last = std::max({0, int{neededSlot(request.*named).z}...}), rank = static_cast<int>(turn);
  others.wait(last - rank * kMostSlots, [request, named..., ... meant = meantBy(request.*named)] {
    Request now = request;
    if ((renew(now.*named, meant) && ...)) session().send(now);
  });
  return false;
}

}  // namespace

void Session::attack(Creature* creature) {
  if (!creature) return void(send(request::CancelAttack()));
  if (player_) pingedBeforeAttack_ = measurePing();
  send(request::Attack{creature->creatureId()});
}

void Session::follow(Creature* creature) {
  if (!creature) return void(send(request::CancelFollow()));
  if (player_) pingedBeforeFollow_ = measurePing();
  send(request::Follow{creature->creatureId()});
}

void Session::cancelAttackAndFollow() {
  if (player_) player_->stopAutoWalk();
  send(request::CancelAttackAndFollow());
}

void Session::setAttacked(Creature* creature) {
  const Ref<Creature> old = std::exchange(attacked_, Ref<Creature>(creature));
  if (old != creature) attackChanged(creature, old.get());
}

void Session::setFollowed(Creature* creature) {
  const Ref<Creature> old = std::exchange(followed_, Ref<Creature>(creature));
  if (old != creature) followChanged(creature, old.get());
}

/// Who chases somebody leaves his way.
void Session::chase() {
  if (player_ && attacked_ && chaseMode_ == ChaseMode::ChaseOpponent) player_->forgetDestination();
}

void Session::asked(const request::Attack& attack) {
  setAttacked(world().knownCreature(attack.creature));
  chase();
}
void Session::asked(const request::Follow& follow) {
  if (player_) player_->forgetDestination();
  setFollowed(world().knownCreature(follow.creature));
}
void Session::asked(const request::CancelAttack&) { setAttacked(nullptr); }
void Session::asked(const request::CancelFollow&) { setFollowed(nullptr); }
void Session::asked(const request::CancelAttackAndFollow&) {
  setAttacked(nullptr);
  setFollowed(nullptr);
}

void Session::asked(const request::SetFightMode& mode) {
  fightMode_ = mode.mode;
  fightModeChanged();
}
void Session::asked(const request::SetChaseMode& mode) {
  chaseMode_ = mode.mode;
  chase();
  chaseModeChanged();
}
void Session::asked(const request::SetSafeFight& mode) {
  safeFight_ = mode.on;
  safeFightChanged();
}
void Session::asked(const request::SetPVPMode& mode) {
  pvpMode_ = mode.mode;
  pvpModeChanged();
}

bool Session::mayAsk(const request::Walk&) const { return player_ && player_->mayAskStep(); }

bool Session::mayAsk(const request::Turn& turn) const { return turn.direction <= Direction::West; }

void Session::asked(const request::Walk& walk) {
  player_->expectStep(walk.direction);
  walkAsked();
}

void Session::asked(const request::AutoWalk& walk) {
  if (!player_) return void(autoWalkAsked());
  // After a step of his own, the way begins where that one ends.
  const bool isStepping = !player_->isLed() && player_->isWalking() && !player_->isWalkedByServer();
  player_->setLead({.way = {walk.directions.begin(), walk.directions.end()}});
  // The first step is predicted, unless the caller wants only what the server confirms.
  const auto begin = [this, from = walk.startPos] {
    if (player_->lead_.way.empty() || from != player_->drawnPosition() || !player_->isReady()) return;
    const Direction direction = player_->lead_.way.front();
    const Tile* next = world().tile(stepped(from, direction));
    if (!next || !next->isWalkable()) return;
    const int duration = player_->ownStepDuration(direction);
    player_->preWalk(direction);
    // The server's word of the second step is a ping late: he walks more slowly until then, and need not stop.
    if (player_->lead_.way.size() > 1) player_->startStep(player_->drawnPosition(), duration + ping().value_or(0));
  };
  if (hasFeature(Feature::GameAllowPreWalk)) {
    const auto beginLater = [this, begin] {
      if (!player_) return;  // the game has ended
      begin();
      if (player_->isPreWalking()) autoWalkAsked();  // a map that stands still is drawn again
    };
    if (isStepping)
      player_->goingOn_ = scheduleEvent(player_.get(), beginLater, player_->nextStepAt_ + kStepEnd - clockMillis());
    else
      begin();
  }
  autoWalkAsked();
}

void Session::asked(const request::StopWalk&) {
  if (!player_) return;
  if (player_->isLed() && player_->isPreWalking()) {
    // The player walks on by himself: no other step of the way follows for which this one would have to be slow.
    const auto [x, y] = player_->walkOffset();
    player_->startStep(player_->drawnPosition(), static_cast<int>(player_->ownStepDuration(player_->direction()) *
                                                                  std::max(std::abs(x), std::abs(y))));
  }
  player_->setLead({});
}

/// The server leads the character to a thing that is out of his reach. Nobody wants grass or blood: there, he has
/// missed.
void Session::reachFor(const ThingRef& thing) {
  if (!player_ || !thing.pos.isOnMap() || stepsBetween(player_->position(), thing.pos) <= 1) return;
  using enum ThingAttribute;
  const Thing* found = find(thing);
  const bool isWanted =
      found && (found->has(ForceUse) || found->has(Usable) || found->has(Container) || found->has(Pickupable));
  player_->setLead({.thing = thing.pos, .isWanted = isWanted});
}
/// Perhaps also to what a tool is used with. A rune leads him nowhere, and he goes on his way.
void Session::reachForTarget(const ThingRef& target) {
  if (player_ && !player_->isLed() && !target.creatureId && target.pos.isOnMap() &&
      stepsBetween(player_->position(), target.pos) > 1)
    player_->lead_.thing = target.pos;
}

void Session::asked(const request::OpenContainer& open) {
  containerAsked()(open.item);
  reachFor(open.item);
  if (open.container) slotRequests_->expectTurn(*open.container);
}
void Session::asked(const request::OpenParentContainer& open) { slotRequests_->expectTurn(open.container); }
void Session::asked(const request::SeekInContainer& seek) { slotRequests_->expectTurn(seek.container); }
void Session::asked(const request::Move& move) {
  reachFor(move.thing);
  slotRequests_->expectMove(move.thing, move.toPos, move.count);
}
void Session::asked(const request::MoveToParentContainer& move) {
  slotRequests_->expectMove(move.item, {}, move.count);
}
/// The slot of the last piece is free afterwards. Tools stay, and so do runes that have charges.
void Session::expectUse(const Thing* item) {
  if (item && item->has(ThingAttribute::Stackable)) slotRequests_->expectMove(item->reference(), {}, 1);
}
void Session::asked(const request::EquipItem& equip) {
  if (const Item* item = findPlayerItem(equip.itemId)) slotRequests_->expectMove(item->reference(), {}, item->count());
}
void Session::asked(const request::QuickLoot&) { slotRequests_->expectLoot(); }
void Session::asked(const request::Use& use) {
  if (const Thing* thing = find(use.thing); thing && thing->has(ThingAttribute::Container)) containerAsked()(use.thing);
  reachFor(use.thing);
  expectUse(find(use.thing));
  used(use.thing.pos, use.thing.itemId, use.thing.stackPos, 0);
}
void Session::asked(const request::UseInventoryItem& use) {
  expectUse(findPlayerItem(use.itemId));
  used(Position::invalid(), use.itemId, 0, use.subType);
}
void Session::asked(const request::UseWith& use) {
  reachFor(use.thing);
  expectUse(find(use.thing));
  reachForTarget(use.target);
  usedWith(use.thing.pos, use.thing.itemId, find(use.target), use.subType);
}
void Session::asked(const request::UseInventoryItemWith& use) {
  reachForTarget(use.target);
  expectUse(findPlayerItem(use.itemId));
  usedWith(Position::invalid(), use.itemId, find(use.target), use.subType);
}

void Session::asked(const request::OpenPrivateChannel& open) { privateChatAsked(open.name); }
void Session::asked(const request::RemoveVip& vip) { vips_.erase(vip.id); }
void Session::asked(const request::EditVip& edit) {
  const auto vip = vips_.find(edit.id);
  if (vip == vips_.end()) return;
  vip->second.description = edit.description;
  vip->second.icon = edit.icon;
  vip->second.notify = edit.notify;
  vip->second.groups = edit.groups;
}

void Session::asked(const request::SafeLogout&) {
  logoutAsked_ = std::max(freshMillis(), pings_.empty() ? 0 : pings_.back());  // after those that were sent before
}

// Things in containers

bool Session::isMovingThings() const { return ping_ && slotRequests_->isMoving(); }

bool Session::mayAsk(const request::Move& move) {
  request::Move sure = move;
  sure.toPos = slotRequests_->placeFor(move.thing, move.toPos);
  if (sure.toPos == move.toPos)
    return isCertain(*slotRequests_, move, Turn::Move, &request::Move::thing, &request::Move::toPos);
  send(sure);
  return false;
}
bool Session::mayAsk(const request::MoveToParentContainer& move) {
  return isCertain(*slotRequests_, move, Turn::Move, &request::MoveToParentContainer::item);
}
bool Session::mayAsk(const request::Use& use) {
  return isCertain(*slotRequests_, use, Turn::Use, &request::Use::thing);
}
bool Session::mayAsk(const request::UseWith& use) {
  return isCertain(*slotRequests_, use, Turn::Use, &request::UseWith::thing, &request::UseWith::target);
}
bool Session::mayAsk(const request::UseInventoryItemWith& use) {
  return isCertain(*slotRequests_, use, Turn::Use, &request::UseInventoryItemWith::target);
}
bool Session::mayAsk(const request::OpenContainer& open) {
  return isCertain(*slotRequests_, open, open.container ? Turn::Page : Turn::Use, &request::OpenContainer::item);
}
bool Session::mayAsk(const request::OpenParentContainer& open) { return isCertain(*slotRequests_, open, Turn::Page); }
bool Session::mayAsk(const request::SeekInContainer& seek) { return isCertain(*slotRequests_, seek, Turn::Page); }
bool Session::mayAsk(const request::CloseContainer& close) { return isCertain(*slotRequests_, close, Turn::Page); }

}  // namespace qn
