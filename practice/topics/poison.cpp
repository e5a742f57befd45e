// A snake's bite poisons, until that wears off or is cured.

#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

constexpr std::string_view kVenomous = "Snake", kCure = "exana pox";
constexpr int kPangs = 5, kBetweenPangs = 4000;  // milliseconds

// The event is set while he is poisoned and null otherwise, which keeps a second bite from
// starting a second cycle.
struct Venom {
  int pangsLeft = 0;
  Ref<Event> pangs;
};

class Poison : public Topic {
  void start() override {
    game().hurt.add([this](const Hit& hit) {
      const bool isBite = hit.source && hit.source->monster && hit.source->monster->race == kVenomous;
      if (Player* player = hit.target.player(); player && isBite && player->health() > 0) poison(*player);
    });
    game().killed.add([this](Creature& dead, Creature*) {
      if (Player* player = dead.player()) cure(*player);
    });
    topic<Casting>().cast.add([this](const Cast& cast) {
      if (cast.spell.words == kCure) cure(cast.caster);
    });
  }

  void poison(Player& player) {
    Venom& venom = player.state<Venom>();
    // A new bite refills the count to five pangs but leaves the rhythm of a running cycle alone.
    venom.pangsLeft = kPangs;
    if (!venom.pangs)
      venom.pangs = cycleEvent(
          &player, [this, &player] { suffer(player); }, kBetweenPangs);
    game().setCondition(player, PlayerState::Poison, true);
  }

  void suffer(Player& player) {
    // The cure comes before the last damage. That pang has no source, so the hurt handler does not
    // take it for another bite.
    if (--player.state<Venom>().pangsLeft == 0) cure(player);
    game().damage({player, 1, nullptr, CombatElement::Earth});
  }

  void cure(Player& player) {
    // The exchange empties the field first, so curing twice, as when a pang kills, cancels once.
    if (const Ref<Event> pangs = std::exchange(player.state<Venom>().pangs, nullptr)) pangs->cancel();
    game().setCondition(player, PlayerState::Poison, false);
  }
};

}  // namespace

TOPIC(poison, Poison)

}  // namespace qn::practice
