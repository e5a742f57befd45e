// A creature that is dragged goes one square aside.

#include "engine/protocol/messages/actions.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Claims the move requests that name a creature and turns them into one step for it; other moves
// are declined with false. Distance, target square and room are checked in that order, and a
// failed check throws a Refusal.
class Pushing : public Topic {
  void start() override { claim(&Pushing::onMove); }

  bool onMove(Player& player, const request::Move& move) {
    if (move.thing.creatureId == 0) return false;
    Creature* creature = game().creature(move.thing.creatureId);
    if (!creature || !isNear(player.position(), creature->position())) throw Refusal("You are too far away.");
    const Position& to = move.toPos;
    if (!to.isOnMap() || !isNear(creature->position(), to)) throw Refusal("You cannot push so far.");
    const Land& land = game().land();
    // True when another creature would cross the border of a protected area, inwards or outwards.
    // A player who moves himself may cross.
    const bool leavesPeace = creature != &player && land.isProtected(creature->position()) != land.isProtected(to);
    if (!game().isFree(to) || land.passage(to, false) || leavesPeace) throw Refusal("There is not enough room.");
    game().move(*creature, to);
    return true;
  }
};

}  // namespace

TOPIC(pushing, Pushing)

}  // namespace qn::practice
