#pragma once

#include "engine/protocol/messages/combat.h"
#include "practice/topic.h"

namespace qn::practice {

/// How a player fights. His client sets it; it is forgotten at logout.
struct CombatModes {
  FightMode fight = FightMode::Balanced;
  ChaseMode chase = ChaseMode::DontChase;
  bool isSecure = true;
  PvpMode pvp = PvpMode::WhiteDove;
};
DESCRIBE(CombatModes, fight, chase, isSecure, pvp)

/// Whom players attack and follow, and their blows. Monsters strike back in monsters.cpp; what a hit shows is in
/// wounds.cpp, what a death leaves in deaths.cpp.
class Fights : public Topic {
 public:
  /// Whom he attacks, or none.
  Creature* targetOf(Player& player) const;
  /// Why he may not harm it, with a weapon or otherwise; none when he may.
  const char* objection(Player& player, Creature& target) const;
  /// A blow of this strength, of which the target's defence and armour take their share when it is physical.
  void strike(Creature& attacker, Creature& target, int strength, CombatElement element = CombatElement::Physical);

 private:
  void start() override;
  void login(Player& player) override;
  void tick() override;

  void onAttack(Player& player, const request::Attack& attack);
  void onFollow(Player& player, const request::Follow& follow);
  template <class Request>
  void onCancel(Player& player, const Request&);
  /// A step of his own ends his following.
  template <class Request>
  void onOwnStep(Player& player, const Request&);
  void onFightMode(Player& player, const request::SetFightMode& set) { player.state<CombatModes>().fight = set.mode; }
  void onChaseMode(Player& player, const request::SetChaseMode& set) { player.state<CombatModes>().chase = set.mode; }
  void onSafeFight(Player& player, const request::SetSafeFight& set) { player.state<CombatModes>().isSecure = set.on; }
  void onPvpMode(Player& player, const request::SetPVPMode& set) { player.state<CombatModes>().pvp = set.mode; }

  /// Ends his attack or his following, and tells his client.
  void letGo(Player& player);
  void pursue(Player& player);
  void swing(Player& player, Creature& target);
  int protectionOf(Creature& creature);
};

inline constexpr int kBetweenBlows = 2000;  // milliseconds

}  // namespace qn::practice
