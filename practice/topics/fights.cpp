/*
 * Lets players attack or follow one creature at a time. A request sets the quarry in CombatTarget,
 * and pursue() acts on it at once and again at every tick: it gives up, strikes, waits or takes
 * one step closer. A blow goes from swing(), which works out its strength, through strike(), which
 * takes off protection and resistance, to the game's damage(). When the server ends a pursuit it
 * goes through letGo(), which tells the client.
 */
#include "practice/topics/fights.h"

#include "engine/base/clock.h"
#include "engine/system/data.h"
#include "practice/pursuit.h"
#include "practice/topics/belongings.h"
#include "practice/topics/hunt_reports.h"
#include "practice/topics/notices.h"
#include "practice/topics/progress.h"
#include "practice/topics/walking.h"
#include "practice/weapon.h"

namespace qn::practice {
namespace {

/// A player attacks or follows, never both.
struct CombatTarget {
  // Weak, so that a quarry does not keep a creature alive; get() is null once it is gone. It may
  // still point to the last one while is says None, so test that first.
  Weak<Creature> creature;
  enum { None, Attacked, Followed } is = None;
  std::int64_t nextBlow = 0;  // a change of the target does not bring it sooner
};

/// In percent, what a fight mode makes of his blows and of his shield.
struct Stance {
  int attack, defense;
};
Stance stanceOf(Player& player) {
  switch (player.state<CombatModes>().fight) {
    case FightMode::Offensive:
      return {100, 50};
    case FightMode::Defensive:
      return {50, 100};
    default:
      return {75, 75};
  }
}

/// As the bestiary tells it; players take all.
int percentTaken(const Creature& target, CombatElement element) {
  const auto number = static_cast<std::size_t>(element);
  // An element beyond the end of the list counts as 100 percent.
  const bool isKnown = target.monster && number < target.monster->lore.resistances.size();
  return isKnown ? target.monster->lore.resistances[number] : 100;
}

// Both must live, on the same floor and in view. Null is allowed and is not at hand.
bool isAtHand(const Player& player, const Creature* creature) {
  return creature && creature != &player && player.health() > 0 && creature->health() > 0 &&
         creature->position().z == player.position().z && sees(player.position(), creature->position());
}

}  // namespace

void Fights::start() {
  hear(&Fights::onAttack);
  hear(&Fights::onFollow);
  hear<Fights, request::CancelAttack>(&Fights::onCancel);
  hear<Fights, request::CancelFollow>(&Fights::onCancel);
  hear<Fights, request::CancelAttackAndFollow>(&Fights::onCancel);
  hear<Fights, request::Walk>(&Fights::onOwnStep);
  hear<Fights, request::AutoWalk>(&Fights::onOwnStep);
  hear(&Fights::onFightMode);
  hear(&Fights::onChaseMode);
  hear(&Fights::onSafeFight);
  hear(&Fights::onPvpMode);
  // Clients are told before the creature is removed from their view.
  game().leaving.add([this](Creature& creature) {
    for (const Ref<Player>& player : game().players())
      if (player->state<CombatTarget>().creature.get() == &creature) letGo(*player);
  });
  // Goes straight to damage(), past objection(), protection and resistances.
  offer("slay", [this](std::uint32_t id, const std::string& killer) {
    Creature& victim = needed(game().creature(id));
    game().damage({victim, 100 * victim.maxHealth(), &game().player(killer)});
  });
  offer("combatModes", [this](const std::string& name) { return toValue(game().player(name).state<CombatModes>()); });
}

void Fights::login(Player& player) {
  player.state<CombatTarget>().is = CombatTarget::None;
  player.state<CombatModes>() = {};
}

Creature* Fights::targetOf(Player& player) const {
  const CombatTarget& quarry = player.state<CombatTarget>();
  return quarry.is == CombatTarget::Attacked ? quarry.creature.get() : nullptr;
}

// The first reason that applies is the one he reads. Protection counts for the square of either
// side, and secure mode spares only players.
const char* Fights::objection(Player& player, Creature& target) const {
  if (&target == &player || target.data.type == CreatureType::Npc) return "You may not attack this person.";
  if (game().land().isProtected(player.position())) return "You may not fight in a protected place.";
  if (game().land().isProtected(target.position())) return "You may not attack anybody in a protected place.";
  if (target.data.type == CreatureType::Player && player.state<CombatModes>().isSecure)
    return "Turn on \"Allow attacks on other players\" if you really want to attack them.";
  return nullptr;
}

// Requests

void Fights::onAttack(Player& player, const request::Attack& attack) {
  CombatTarget& quarry = player.state<CombatTarget>();
  // The client is told that the following ended. One attack put in place of another needs no such
  // message.
  if (quarry.is == CombatTarget::Followed) letGo(player);
  // An unknown id gives null, which pursue() answers with "Target lost." and letGo().
  quarry.creature = game().creature(attack.creature);
  quarry.is = CombatTarget::Attacked;
  if (quarry.creature && lacksAmmunition(player)) giveHint(player, Hint::NoAmmunition);
  pursue(player);
}

void Fights::onFollow(Player& player, const request::Follow& follow) {
  CombatTarget& quarry = player.state<CombatTarget>();
  if (quarry.is == CombatTarget::Attacked) letGo(player);
  quarry.creature = game().creature(follow.creature);
  quarry.is = CombatTarget::Followed;
  pursue(player);
}

// A request that names only one kind leaves the other alone; the one that names both ends either.
// Nothing is sent back, as the client asked for it itself.
template <class Request>
void Fights::onCancel(Player& player, const Request&) {
  CombatTarget& quarry = player.state<CombatTarget>();
  if (std::is_same_v<Request, request::CancelAttack> && quarry.is != CombatTarget::Attacked) return;
  if (std::is_same_v<Request, request::CancelFollow> && quarry.is != CombatTarget::Followed) return;
  quarry.is = CombatTarget::None;
}

// Steps that pursue() makes are no requests, so they do not end the following. An attack goes on
// while he walks.
template <class Request>
void Fights::onOwnStep(Player& player, const Request&) {
  if (player.state<CombatTarget>().is == CombatTarget::Followed) letGo(player);
}

void Fights::letGo(Player& player) {
  // Cleared before anything is sent, so a second call sends nothing.
  const auto was = std::exchange(player.state<CombatTarget>().is, CombatTarget::None);
  if (was == CombatTarget::Attacked) player.send(event::AttackingCreatureChange{0});
  if (was == CombatTarget::Followed) player.send(event::FollowingCreatureChange{0});
}

// The fight

void Fights::tick() {
  // A copy, because what a blow sets off may change the list of players during the loop.
  for (const Ref<Player>& player : std::vector(game().players())) pursue(*player);
}

void Fights::pursue(Player& player) {
  CombatTarget& quarry = player.state<CombatTarget>();
  if (quarry.is == CombatTarget::None) return;
  Creature* other = quarry.creature.get();
  if (!isAtHand(player, other)) {
    // No message when he is dead or when the target has died: only one that vanished or went out
    // of view is lost.
    if (player.health() > 0 && (!other || other->health() > 0)) player.tell(MessageMode::Failure, "Target lost.");
    return letGo(player);
  }

  const bool attacks = quarry.is == CombatTarget::Attacked;
  // Asked anew each time, since either may have stepped into a protected place or the modes may
  // have changed. Following needs no leave.
  if (const char* reason = attacks ? objection(player, *other) : nullptr) {
    player.tell(MessageMode::Failure, reason);
    return letGo(player);
  }
  const int reach = attacks ? weaponOf(player).reach : 1;
  if (isInReach(game(), player.position(), other->position(), reach)) {
    // In reach, a follower has nothing to do and an attacker waits for his next blow: after one at
    // 10000 the next comes at 12000 or later.
    if (!attacks || clockMillis() < quarry.nextBlow) return;
    quarry.nextBlow = clockMillis() + kBetweenBlows;
    return swing(player, *other);
  }
  Walking& walking = topic<Walking>();
  // A step under way is not disturbed. Who does not chase stands still but keeps his target.
  if (walking.isWalking(player) || (attacks && player.state<CombatModes>().chase == ChaseMode::DontChase)) return;
  // One step only, as the target may have moved before the next. Without a way he stays and tries
  // again later.
  if (const auto step = stepTowards(game(), player, other->position(), reach)) walking.walkAlong(player, {&*step, 1});
}

void Fights::swing(Player& player, Creature& target) {
  const Weapon weapon = weaponOf(player);
  int strength = weapon.attack;
  if (weapon.skill) {
    // Multiplied before it is divided, to lose less in whole numbers. Attack 30 with skill 24
    // gives 30 * 28 / 14 = 60, balanced 45, and at level 50 the blow has 55. A weapon without a
    // skill keeps its plain attack, whatever the stance.
    strength =
        weapon.attack * (topic<Progress>().skill(player, *weapon.skill) + 4) / 14 * stanceOf(player).attack / 100;
  }
  if (weapon.missile) game().showMissile(player.position(), target.position(), weapon.missile, &player);
  // The weapon was read before, so this blow keeps its strength and element even when it takes the
  // last piece.
  if (weapon.usesAmmunition) {
    topic<HuntReports>().reportSupply(player, *topic<Belongings>().take(player, ammunitionOf(player)));
    if (lacksAmmunition(player)) giveHint(player, Hint::NoAmmunition);
  }
  strike(player, target, strength + player.level() / 5, weapon.element);
}

void Fights::strike(Creature& attacker, Creature& target, int strength, CombatElement element) {
  // Strength 55 rolls 27 to 55. A roll of 40 less 12 for protection leaves 28, and a target that
  // takes 50 percent loses 14. Protection may push the amount below zero, which the lower bound of
  // 1 mends.
  int amount = randomNumber(strength / 2, strength);
  if (element == CombatElement::Physical) amount -= randomNumber(0, protectionOf(target));
  const int taken = percentTaken(target, element);
  // Unless it is immune, some of every blow gets through, so that no fight lasts for ever.
  amount = taken == 0 ? 0 : std::max(amount * taken / 100, 1);
  game().damage({target, static_cast<std::uint32_t>(amount), &attacker, element});
}

// The most that strike() may take off. Armour 20, shield 30 and skill 20 in balanced mode give 10
// + 30 * 20 / 40 * 75 / 100 = 21. What is neither player nor monster has none.
int Fights::protectionOf(Creature& creature) {
  Player* player = creature.player();
  if (!player) return creature.monster ? creature.monster->defense / 3 : 0;
  const int shield = shieldOf(*player);
  return armorOf(*player) / 2 +
         shield * topic<Progress>().skill(*player, Skill::Shielding) / 40 * stanceOf(*player).defense / 100;
}

TOPIC(fights, Fights)

}  // namespace qn::practice
