// Runes that harm the creature on which they are used.

#include "practice/topics/belongings.h"
#include "practice/topics/fights.h"

namespace qn::practice {
namespace {

struct Rune {
  std::uint16_t item;
  CombatElement element;
  int strength;
  std::uint16_t missile;
};
constexpr Rune kRunes[] = {
    {3155, CombatElement::Death, 160, 11}, {3161, CombatElement::Ice, 70, 13}, {3174, CombatElement::Energy, 16, 5},
    {3189, CombatElement::Fire, 60, 4},    {3190, CombatElement::Fire, 30, 4}, {3202, CombatElement::Energy, 70, 5},
};

class AttackRunes : public Topic {
  void start() override {
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      const auto rune = std::ranges::find(kRunes, place.item->id(), &Rune::item);
      if (rune == std::end(kRunes)) return false;
      Creature* victim = target.creature.get();
      if (!victim && target.place.isOnMap()) victim = game().creatureAt(target.place.square);
      if (!victim) throw Refusal("You can only use this rune on creatures.");
      if (const char* reason = topic<Fights>().objection(player, *victim)) throw Refusal(reason);
      if (!game().land().isSightClear(player.position(), victim->position())) throw Refusal("Something is in the way.");

      topic<Belongings>().take(player, place);
      game().showMissile(player.position(), victim->position(), rune->missile, &player);
      topic<Fights>().strike(player, *victim, rune->strength + player.level() / 5, rune->element);
      return true;
    });
  }
};

}  // namespace

TOPIC(attack_runes, AttackRunes)

}  // namespace qn::practice
