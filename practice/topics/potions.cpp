// Potions, which a player drinks or gives to another.

#include "practice/topics/belongings.h"
#include "practice/topics/hunt_reports.h"

namespace qn::practice {
namespace {

// A zero in health or mana means that the potion leaves it alone.
struct Potion {
  std::uint16_t id;
  std::uint32_t health, mana;
};
constexpr Potion kPotions[] = {{266, 150, 0},    {236, 300, 0},    {239, 500, 0},    {7643, 750, 0},
                               {23375, 1000, 0}, {268, 0, 100},    {237, 0, 150},    {238, 0, 200},
                               {23373, 0, 500},  {7642, 300, 150}, {23374, 500, 200}};
constexpr std::uint16_t kBlueSparks = 12;

class Potions : public Topic {
  void start() override {
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      const auto potion = std::ranges::find(kPotions, place.item->id(), &Potion::id);
      Player* drinker = target.creature ? target.creature->player() : nullptr;
      // False for other items and for targets that are no player. If either of the two is dead,
      // nothing is drunk, yet the use counts as handled.
      if (potion == std::end(kPotions) || !drinker) return false;
      if (player.health() > 0 && drinker->health() > 0) pour(player, place, *potion, *drinker);
      return true;
    });
  }

  void pour(Player& player, const Place& place, const Potion& potion, Player& drinker) {
    const Position& at = drinker.position();
    if (!isNear(player.position(), at)) throw TooFar(at);
    // The level asked for is that of the one who pours, not of the drinker. Both refusals come
    // before the potion is taken, so a failed attempt costs nothing.
    if (const int least = place.item->type().marketData().requiredLevel; player.level() < least)
      throw Refusal("This potion is for players of level " + std::to_string(least) + " and above.");
    topic<HuntReports>().reportSupply(player, *topic<Belongings>().take(player, place));
    // The giver is passed as the source, so that the healing is credited to him and not to the
    // drinker.
    if (potion.health > 0) game().heal(drinker, potion.health, &player);
    if (potion.mana > 0) game().setMana(drinker, drinker.mana() + potion.mana);
    game().showEffect(at, kBlueSparks, &player);
    game().tell(at, event::Talk{drinker.name(), 0, MessageMode::MonsterSay, "Aaaah...", 0, at});
  }
};

}  // namespace

TOPIC(potions, Potions)

}  // namespace qn::practice
