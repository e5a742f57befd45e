// Whoever stands in the temple, or in another place without fights, has the protection state.

#include "practice/topic.h"

namespace qn::practice {
namespace {

class Protection : public Topic {
  void start() override {
    game().entered.add([this](Creature& creature) { follow(creature); });
    game().moved.add([this](Creature& creature, const Position&) { follow(creature); });
  }

  void follow(Creature& creature) {
    if (Player* player = creature.player())
      game().setCondition(*player, PlayerState::Pz, game().land().isProtected(player->position()));
  }
};

}  // namespace

TOPIC(protection, Protection)

}  // namespace qn::practice
