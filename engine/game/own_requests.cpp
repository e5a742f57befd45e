// What this client's own requests change on its side, before the server answers.

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/combat.h"

namespace qn {

void Session::attack(Creature* creature) {
  if (!creature) return void(send(request::CancelAttack()));
  pingBeforeChoice(pingsBeforeAttack_);
  send(request::Attack{creature->creatureId()});
}

void Session::follow(Creature* creature) {
  if (!creature) return void(send(request::CancelFollow()));
  pingBeforeChoice(pingsBeforeFollow_);
  send(request::Follow{creature->creatureId()});
}

void Session::cancelAttackAndFollow() { send(request::CancelAttackAndFollow()); }

void Session::setAttacked(Creature* creature) {
  const Ref<Creature> old = std::exchange(attacked_, Ref<Creature>(creature));
  if (old != creature) attackChanged(creature, old.get());
}

void Session::setFollowed(Creature* creature) {
  const Ref<Creature> old = std::exchange(followed_, Ref<Creature>(creature));
  if (old != creature) followChanged(creature, old.get());
}

void Session::pingBeforeChoice(std::size_t& openPings) {
  if (!player_) return;
  measurePing();
  openPings = pings_.size();
}

void Session::asked(const request::Attack& attack) {
  if (player_) player_->forgetDestination();
  setAttacked(world().knownCreature(attack.creature));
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
  if (player_) player_->forgetDestination();
  // The first step is predicted, unless the caller wants only what the server confirms.
  const Tile* next = player_ && !walk.directions.empty() && hasFeature(Feature::GameAllowPreWalk)
                         ? world().tile(stepped(walk.startPos, walk.directions[0]))
                         : nullptr;
  if (next && next->isWalkable() && walk.startPos == player_->drawnPosition()) player_->preWalk(walk.directions[0]);
  autoWalkAsked();
}

/// The server leads the character to a thing that is out of his reach.
void Session::reachFor(const ThingRef& thing) {
  if (player_ && thing.pos.isOnMap() && stepsBetween(player_->position(), thing.pos) > 1) player_->forgetDestination();
}

void Session::asked(const request::OpenContainer& open) { reachFor(open.item); }
void Session::asked(const request::Move& move) { reachFor(move.thing); }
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

void Session::asked(const request::RemoveVip& vip) { vips_.erase(vip.id); }
void Session::asked(const request::EditVip& edit) {
  const auto vip = vips_.find(edit.id);
  if (vip == vips_.end()) return;
  vip->second.description = edit.description;
  vip->second.icon = edit.icon;
  vip->second.notify = edit.notify;
  vip->second.groups = edit.groups;
}

void Session::asked(const request::SafeLogout&) { logoutAsked_ = clockMillis(); }

}  // namespace qn
