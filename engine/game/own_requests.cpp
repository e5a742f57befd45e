// What this client's own requests change on its side, before the server answers.

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"

namespace qn {
namespace {

/// What the player means by a slot of a container; none for any other place.
Item* itemIn(const Position& slot) {
  const Container* container = slot.isInContainer() ? session().container(slot.container()) : nullptr;
  return container ? container->item(slot.z) : nullptr;
}
Item* itemIn(const ThingRef& slot) {
  Item* item = itemIn(slot.pos);
  return item && item->id() == slot.itemId ? item : nullptr;
}

/// Names the slot in which the item lies now. False when it has gone, and the request means nothing any more.
bool renew(ThingRef& slot, const Item& item) {
  slot = item.reference();
  return session().isInPlace(item);
}
/// What was to go where this lay goes behind all others when it has gone, and so into no other bag.
bool renew(Position& slot, const Item& item) {
  const Container* container = session().container(slot.container());
  if (session().isInPlace(item))
    slot = item.position();
  else if (container)
    slot = container->slotPosition(static_cast<int>(container->items().size()));
  return true;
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
  if (player_) player_->setLead({.way = {walk.directions.begin(), walk.directions.end()}});
  // The first step is predicted, unless the caller wants only what the server confirms.
  const Tile* next = player_ && !walk.directions.empty() && hasFeature(Feature::GameAllowPreWalk)
                         ? world().tile(stepped(walk.startPos, walk.directions[0]))
                         : nullptr;
  if (next && next->isWalkable() && walk.startPos == player_->drawnPosition()) player_->preWalk(walk.directions[0]);
  autoWalkAsked();
}

void Session::asked(const request::StopWalk&) {
  if (player_) player_->setLead({});
}

/// The server leads the character to a thing that is out of his reach.
void Session::reachFor(const ThingRef& thing) {
  if (player_ && thing.pos.isOnMap() && stepsBetween(player_->position(), thing.pos) > 1)
    player_->setLead({.thing = thing.pos});
}

void Session::asked(const request::OpenContainer& open) { reachFor(open.item); }
void Session::asked(const request::Move& move) {
  reachFor(move.thing);
  expectMove(move.thing, move.toPos, move.count);
}
void Session::asked(const request::MoveToParentContainer& move) { expectMove(move.item, {}, move.count); }
void Session::asked(const request::Use& use) {
  reachFor(use.thing);
  used(use.thing.pos, use.thing.itemId, use.thing.stackPos, 0);
}
void Session::asked(const request::UseInventoryItem& use) { used(Position::invalid(), use.itemId, 0, use.subType); }
void Session::asked(const request::UseWith& use) {
  reachFor(use.thing);
  usedWith(use.thing.pos, use.thing.itemId, find(use.target), use.subType);
}
void Session::asked(const request::UseInventoryItemWith& use) {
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

void Session::asked(const request::SafeLogout&) { logoutAsked_ = freshMillis(); }

// Things in containers

void Session::expectMove(const ThingRef& thing, const Position& to, int count) {
  const auto* item = dynamic_cast<const Item*>(find(thing));
  if (item && count >= item->count() && (thing.pos.isInContainer() || to.isInContainer()))
    openMoves_.push_back({thing.pos, to, measurePing()});
}

bool Session::mayMeanAnother(const Item* item) const {
  if (!item || !ping_ || !isConnectionSound()) return false;
  const Position& slot = item->position();
  const Item* before = container(slot.container())->item(slot.z - 1);
  const bool isAlike = before && before->id() == item->id() && !item->has(ThingAttribute::Stackable);
  const auto isHere = [&](const Position& other) {
    return other.isInContainer() && other.container() == slot.container();
  };
  return std::ranges::any_of(openMoves_, [&](const OpenMove& move) {
    return (isHere(move.from) && move.from.z <= slot.z) || (isHere(move.to) && isAlike);
  });
}

template <class Request, class... Named>
bool Session::isCertain(const Request& request, Named Request::*... named) {
  if (!(mayMeanAnother(itemIn(request.*named)) || ...)) return true;
  waiting_.push_back([this, request, named..., ... item = Ref<Item>(itemIn(request.*named))] {
    Request now = request;
    if (((!item || renew(now.*named, *item)) && ...)) send(now);
  });
  return false;
}

bool Session::mayAsk(const request::Move& move) {
  return isCertain(move, &request::Move::thing, &request::Move::toPos);
}
bool Session::mayAsk(const request::MoveToParentContainer& move) {
  return isCertain(move, &request::MoveToParentContainer::item);
}
bool Session::mayAsk(const request::OpenContainer& open) { return isCertain(open, &request::OpenContainer::item); }
bool Session::mayAsk(const request::Use& use) { return isCertain(use, &request::Use::thing); }
bool Session::mayAsk(const request::UseWith& use) {
  return isCertain(use, &request::UseWith::thing, &request::UseWith::target);
}
bool Session::mayAsk(const request::UseInventoryItemWith& use) {
  return isCertain(use, &request::UseInventoryItemWith::target);
}

void Session::sendWaiting() {
  std::erase_if(openMoves_, [this](const OpenMove& move) { return hasAnswered(move.pinged); });
  for (const auto& send : std::exchange(waiting_, {})) send();
}

}  // namespace qn
