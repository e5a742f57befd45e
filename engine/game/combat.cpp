/*
 * Holds the character's target, the creature he follows and his fight modes. attack and follow
 * only send a request; the state changes in the asked overloads, which take it over at once, and
 * in the on overloads, which take the server's word only when it is not outdated. Both ways end in
 * setAttacked and setFollowed, which tell the session.
 */
#include "engine/game/combat.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/combat.h"

namespace qn {

void Combat::attack(Creature* creature) {
  if (!creature) return void(session().send(request::CancelAttack()));
  // Taken before the request goes out: until the server has read this mark, on() drops what it
  // tells about the target, as that may still mean the one before.
  pingedBeforeAttack_ = session().measurePing();
  session().send(request::Attack{creature->creatureId()});
}

void Combat::follow(Creature* creature) {
  if (!creature) return void(session().send(request::CancelFollow()));
  pingedBeforeFollow_ = session().measurePing();
  session().send(request::Follow{creature->creatureId()});
}

void Combat::setAttacked(Creature* creature) {
  // The Ref keeps the old creature alive until the session has been told. The member is new by
  // then, and choosing the same creature again tells nothing.
  const Ref<Creature> old = std::exchange(attacked_, Ref<Creature>(creature));
  if (old != creature) session().attackChanged(creature, old.get());
}

void Combat::setFollowed(Creature* creature) {
  const Ref<Creature> old = std::exchange(followed_, Ref<Creature>(creature));
  if (old != creature) session().followChanged(creature, old.get());
}

void Combat::leaveWay() const {
  LocalPlayer* player = session().localPlayer();
  if (player && attacked_ && chaseMode == ChaseMode::ChaseOpponent) player->forgetDestination();
}

void Combat::asked(const request::Attack& attack) {
  setAttacked(world().knownCreature(attack.creature));
  leaveWay();
}

void Combat::asked(const request::Follow& follow) {
  // Unlike an attack, following gives up the destination in every chase mode.
  if (LocalPlayer* player = session().localPlayer()) player->forgetDestination();
  setFollowed(world().knownCreature(follow.creature));
}

void Combat::asked(const request::CancelAttackAndFollow&) {
  setAttacked(nullptr);
  setFollowed(nullptr);
}

void Combat::asked(const request::SetFightMode& mode) {
  fightMode = mode.mode;
  session().fightModeChanged();
}

void Combat::asked(const request::SetChaseMode& mode) {
  chaseMode = mode.mode;
  leaveWay();
  session().chaseModeChanged();
}

void Combat::asked(const request::SetSafeFight& mode) {
  isSafe = mode.on;
  session().safeFightChanged();
}

void Combat::asked(const request::SetPVPMode& mode) {
  pvpMode = mode.mode;
  session().pvpModeChanged();
}

void Combat::on(const event::AttackingCreatureChange& change) {
  if (session().hasRead(pingedBeforeAttack_)) setAttacked(world().knownCreature(change.creature));
}

void Combat::on(const event::FollowingCreatureChange& change) {
  if (session().hasRead(pingedBeforeFollow_)) setFollowed(world().knownCreature(change.creature));
}

}  // namespace qn
