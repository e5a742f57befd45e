// A scorpion's sting paralyses, until that wears off or a spell of haste is cast.

#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

constexpr std::string_view kParalysing = "Scorpion", kCuresBegin = "utani ";
constexpr int kLasts = 10'000;  // milliseconds

// A set ending is also the sign that he is paralysed.
struct Numbness {
  int speed = 0;  // that has been taken away
  Ref<Event> ending;
};

class Paralysis : public Topic {
  void start() override {
    game().hurt.add([this](const Hit& hit) {
      const bool isSting = hit.source && hit.source->monster && hit.source->monster->race == kParalysing;
      if (Player* player = hit.target.player(); player && isSting) paralyse(*player);
    });
    topic<Casting>().cast.add([this](const Cast& cast) {
      if (std::string_view(cast.spell.words).starts_with(kCuresBegin)) cure(cast.caster);
    });
  }

  void paralyse(Player& player) {
    Numbness& numbness = player.state<Numbness>();
    // Another sting neither slows him further nor lasts longer. Halving again would also overwrite
    // the speed that cure() has to return.
    if (numbness.ending) return;
    numbness.speed = player.data.speed / 2;
    numbness.ending = scheduleEvent(
        &player, [this, &player] { cure(player); }, kLasts);
    game().setSpeed(player, static_cast<std::uint16_t>(player.data.speed - numbness.speed));
    game().setCondition(player, PlayerState::Paralyze, true);
  }

  void cure(Player& player) {
    // Reached by the timer and by spells. The state is emptied first, so a second call finds
    // nothing to give back.
    const Numbness before = std::exchange(player.state<Numbness>(), {});
    if (!before.ending) return;
    // Otherwise the old timer could end a later paralysis too early.
    before.ending->cancel();
    // Adds back what was taken instead of restoring an old value, so other changes of speed
    // survive. Of 221, 110 is taken, and 111 + 110 is 221 again.
    game().setSpeed(player, static_cast<std::uint16_t>(player.data.speed + before.speed));
    game().setCondition(player, PlayerState::Paralyze, false);
  }
};

}  // namespace

TOPIC(paralysis, Paralysis)

}  // namespace qn::practice
