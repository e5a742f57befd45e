#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// Citizens and monsters come into the town and stroll around their homes, while a player could see them do so.
class Inhabitants : public Topic {
 public:
  /// One more of a spawn's kind, with a master as his summon. None when there is no room for it.
  Creature* spawn(const MapSpawn& spawn, const Creature* master = nullptr);

 private:
  struct Inhabitant {
    Ref<Creature> creature;
    Position home;
    int radius;
    std::int64_t nextStep = 0;
  };

  void start() override;
  void tick() override;
  void populate();
  Creature* settle(const Ref<Creature>& creature, const Position& home, int radius);
  bool isNearSomebody(const Inhabitant& inhabitant) const;
  void stroll(const Inhabitant& inhabitant);

  std::deque<Inhabitant> all_;  // a deque, so that entries stay valid when a step adds another
};

}  // namespace qn::practice
