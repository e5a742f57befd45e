#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// Tells each player of his hits, kills, loot and supplies, for his analysers.
class HuntReports : public Topic {
 public:
  /// A fresh corpse: what lies in it is loot until somebody takes it out.
  void reportKill(Player* killer, const Creature& dead, Item& corpse) const;
  /// He has used up one piece.
  void reportSupply(Player& player, const Item& item) const;

  Hook<Player&, const Item&> looted, spent;

 private:
  void start() override;
  void reportHit(const Hit& hit) const;
  void reportLoot(Player& player, const Place& from, const Place& to) const;
};

}  // namespace qn::practice
