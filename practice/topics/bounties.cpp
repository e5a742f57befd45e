// Bounties, their reroll tokens and the talismans.

#include "practice/topics/money.h"
#include "practice/topics/task_board.h"

namespace qn::practice {
namespace {

class Bounties : public Topic {
  void start() override {
    for (const ResourceType kind : {ResourceType::BountyPoints, ResourceType::TaskHunting, ResourceType::Soulseals})
      topic<Money>().keep(kind);
  }
};

}  // namespace

TOPIC(bounties, Bounties)

}  // namespace qn::practice
