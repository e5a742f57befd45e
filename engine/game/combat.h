#pragma once

#include "engine/game/creature.h"

namespace qn {

// Declared only, so that a changed message rebuilds those who use it and not all who know the session.
namespace request {
struct Attack;
struct CancelAttack;
struct Follow;
struct CancelFollow;
struct CancelAttackAndFollow;
struct SetFightMode;
struct SetChaseMode;
struct SetSafeFight;
struct SetPVPMode;
}  // namespace request
namespace event {
struct AttackingCreatureChange;
struct FollowingCreatureChange;
}  // namespace event

/// Whom the character attacks and follows, and how he fights. The session tells of changes.
class Combat {
 public:
  Creature* attacked() const { return attacked_.get(); }
  Creature* followed() const { return followed_.get(); }
  void attack(Creature* creature);  // none ends it
  void follow(Creature* creature);

  // Every character begins with these, at the server too.
  FightMode fightMode = FightMode::Balanced;
  ChaseMode chaseMode = ChaseMode::DontChase;
  bool isSafe = true;
  PvpMode pvpMode = PvpMode::WhiteDove;

  // What this client asks counts at once.

  void asked(const request::Attack& attack);
  void asked(const request::Follow& follow);
  void asked(const request::CancelAttack&) { setAttacked(nullptr); }
  void asked(const request::CancelFollow&) { setFollowed(nullptr); }
  void asked(const request::CancelAttackAndFollow&);
  void asked(const request::SetFightMode& mode);
  void asked(const request::SetChaseMode& mode);
  void asked(const request::SetSafeFight& mode);
  void asked(const request::SetPVPMode& mode);

  // The server does not say whose death or refusal it tells. Until it has read the latest choice, it means the one
  // before.

  void on(const event::AttackingCreatureChange& change);
  void on(const event::FollowingCreatureChange& change);

 private:
  void setAttacked(Creature* creature);
  void setFollowed(Creature* creature);
  /// Who chases somebody leaves his way.
  void leaveWay() const;

  Ref<Creature> attacked_, followed_;
  std::int64_t pingedBeforeAttack_ = 0, pingedBeforeFollow_ = 0;
};

}  // namespace qn
