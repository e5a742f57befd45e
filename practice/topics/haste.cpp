// Spells that make their caster faster for a while.

#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

struct HasteSpell {
  std::string_view words;
  int speed, lasts;  // milliseconds
};
constexpr HasteSpell kSpells[] = {
    {"utani hur", 60, 30'000}, {"utani belo hur", 120, 22'000}, {"utani fero", 160, 5'000}};

struct Hurry {
  int speed = 0;  // that has been added
  Ref<Event> ending;
};

class Haste : public Topic {
  void start() override {
    topic<Casting>().cast.add([this](const Cast& cast) {
      for (const HasteSpell& spell : kSpells)
        if (cast.spell.words == spell.words) hurry(cast.caster, spell.speed, spell.lasts);
    });
  }

  /// In the place of an earlier haste; no speed ends it.
  void hurry(Player& player, int speed, int lasts) {
    const Hurry before = std::exchange(player.state<Hurry>(), {speed, nullptr});
    if (before.ending) before.ending->cancel();
    game().setSpeed(player, static_cast<std::uint16_t>(std::max(player.data.speed + speed - before.speed, 1)));
    game().setCondition(player, PlayerState::Haste, speed > 0);
    if (speed > 0)
      player.state<Hurry>().ending = scheduleEvent(
          &player, [this, &player] { hurry(player, 0, 0); }, lasts);
  }
};

}  // namespace

TOPIC(haste, Haste)

}  // namespace qn::practice
