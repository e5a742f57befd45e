// Runes that harm the creature on which they are used.

#include "practice/topics/casting.h"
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
    {3155, CombatElement::Death, 160, 11},
    {3161, CombatElement::Ice, 70, 13},
    {3174, CombatElement::Energy, 16, 5},
    {3189, CombatElement::Fire, 60, 4},
    {3190, CombatElement::Fire, 30, 4},
    {3202, CombatElement::Energy, 70, 5},
    // Only the shop has these.
    {3149, CombatElement::Energy, 90, 5},
    {3157, CombatElement::Earth, 45, 15},
    {3158, CombatElement::Ice, 55, 13},
    {3164, CombatElement::Energy, 35, 5},
    {3172, CombatElement::Earth, 25, 15},
    {3175, CombatElement::Earth, 65, 15},
    {3178, CombatElement::Death, 50, 11},
    {3182, CombatElement::Holy, 55, 5},
    {3188, CombatElement::Fire, 20, 4},
    {3191, CombatElement::Fire, 80, 4},
    {3192, CombatElement::Fire, 45, 4},
    {3195, CombatElement::Fire, 50, 4},
    {3198, CombatElement::Energy, 40, 5},
    {3200, CombatElement::Physical, 60, 11},
    {3179, CombatElement::Earth, 35, 15},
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

      topic<Casting>().spendRune(player, place);
      game().showMissile(player.position(), victim->position(), rune->missile, &player);
      topic<Fights>().strike(player, *victim, rune->strength + player.level() / 5, rune->element);
      return true;
    });
  }
};

}  // namespace

TOPIC(attack_runes, AttackRunes)

}  // namespace qn::practice
