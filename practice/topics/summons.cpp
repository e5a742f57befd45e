// A skeleton mage who is hurt calls one skeleton, which goes when he does.

#include "practice/topics/inhabitants.h"

namespace qn::practice {
namespace {

constexpr const char *kSummoner = "Skeleton Mage", *kSummoned = "Skeleton";

struct Servant {
  bool isCalled = false;
  Weak<Creature> creature;
};

class Summons : public Topic {
  void start() override {
    game().hurt.add([this](const Hit& hit) {
      if (hit.target.monster && hit.target.name() == kSummoner && hit.target.health() > 0) call(hit.target);
    });
    game().killed.add([this](Creature& dead, Creature*) {
      if (Creature* servant = dead.monster ? dead.state<Servant>().creature.get() : nullptr) game().leave(*servant);
    });
  }

  void call(Creature& master) {
    Servant& servant = master.state<Servant>();
    if (std::exchange(servant.isCalled, true)) return;
    servant.creature = topic<Inhabitants>().spawn({.race = kSummoned, .at = master.position(), .radius = 1}, &master);
    if (Creature* called = servant.creature.get()) called->spawn = nullptr;  // it does not come back
  }
};

}  // namespace

TOPIC(summons, Summons)

}  // namespace qn::practice
