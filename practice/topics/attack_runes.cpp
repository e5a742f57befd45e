// Runes that harm the creature on which they are used, or all around a square.

#include "practice/topics/casting.h"
#include "practice/topics/fights.h"

namespace qn::practice {
namespace {

// A radius of 0, the default, marks a rune for a single creature; with a larger one an empty
// square may be the target.
struct Rune {
  std::uint16_t item;
  CombatElement element;
  int strength;
  std::uint16_t missile;
  int radius = 0;
};
constexpr Rune kRunes[] = {
    {3155, CombatElement::Death, 160, 11},
    {3161, CombatElement::Ice, 70, 13, 3},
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
    {3175, CombatElement::Earth, 65, 15, 3},
    {3178, CombatElement::Death, 50, 11},
    {3182, CombatElement::Holy, 55, 5},
    {3188, CombatElement::Fire, 20, 4},
    {3191, CombatElement::Fire, 80, 4, 3},
    {3192, CombatElement::Fire, 45, 4, 1},
    {3195, CombatElement::Fire, 50, 4},
    {3198, CombatElement::Energy, 40, 5},
    {3200, CombatElement::Physical, 60, 11},
    {3179, CombatElement::Earth, 35, 15},
};

class AttackRunes : public Topic {
  void start() override {
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      // Returning false for an item outside the table leaves its use to the other handlers of
      // usingItemWith.
      const auto rune = std::ranges::find(kRunes, place.item->id(), &Rune::item);
      if (rune == std::end(kRunes)) return false;
      // A targeted creature is aimed at where it stands now, not at the square that the target
      // names.
      use(player, place, *rune, target.creature ? target.creature->position() : target.place.square);
      return true;
    });
  }

  void use(Player& player, const Place& place, const Rune& rune, Position at) {
    Creature* aimedAt = at.isOnMap() ? game().creatureAt(at) : nullptr;
    if (!aimedAt && (rune.radius == 0 || !at.isOnMap())) throw Refusal("You can only use this rune on creatures.");
    // objection() gives the text of a reason, or null when the attack is allowed. Here it refuses
    // the whole use, while further victims of an area are merely passed over below.
    if (const char* reason = aimedAt ? topic<Fights>().objection(player, *aimedAt) : nullptr) throw Refusal(reason);
    if (!game().land().isSightClear(player.position(), at)) throw Refusal("Something is in the way.");

    // The refusals above come first, so that a use they turn down costs no rune.
    topic<Casting>().spendRune(player, place);
    game().showMissile(player.position(), at, rune.missile, &player);
    for (int y = -rune.radius; y <= rune.radius; ++y)
      for (int x = -rune.radius; x <= rune.radius; ++x) {
        // With radius 3 the limit is 4: (3, 1) and (2, 2) are hit, (3, 2) and (3, 3) are not,
        // which leaves 37 of 49 squares. With radius 1 the limit is 2, so all 9 squares count.
        if (std::abs(x) + std::abs(y) > rune.radius + 1) continue;  // the corners
        const Position square{static_cast<std::uint16_t>(at.x + x), static_cast<std::uint16_t>(at.y + y), at.z};
        Creature* victim = game().creatureAt(square);
        // The caster is spared in his own area. Each fifth of his level adds to the strength: at
        // level 40 a rune of 70 strikes with 78.
        if (victim && victim != &player && !topic<Fights>().objection(player, *victim))
          topic<Fights>().strike(player, *victim, rune.strength + player.level() / 5, rune.element);
      }
  }
};

}  // namespace

TOPIC(attack_runes, AttackRunes)

}  // namespace qn::practice
