// Monsters come for the players that they notice, and strike them. Those that are worth no experience only hit back.

#include "engine/base/clock.h"
#include "practice/pursuit.h"
#include "practice/topics/fights.h"
#include "practice/topics/inhabitants.h"

namespace qn::practice {
namespace {

constexpr int kNoticesWithin = 5;                             // squares
constexpr int kFirstBlowAfter = 600, kLooksAgainAfter = 500;  // milliseconds

CombatElement elementOf(std::string_view race) {
  if (race == "Fire Elemental" || race == "Hellhound") return CombatElement::Fire;
  return race == "Cobra" ? CombatElement::Earth : CombatElement::Physical;
}

// Times are those of clockMillis(). Both begin at 0, so the first step is due at once.
struct Hunt {
  Weak<Player> prey;
  std::int64_t nextStep = 0, nextBlow = 0;
};

class Monsters : public Topic {
  void start() override {
    game().entered.add([this](Creature& creature) {
      if (creature.monster && creature.monster->attack > 0) all_.push_back(&creature);
    });
    game().strolling.add([](Creature& creature) { return creature.monster && creature.state<Hunt>().prey.get(); });
    game().hurt.add([](const Hit& hit) {
      if (!hit.target.monster || hit.target.monster->attack == 0 || !hit.source || !hit.source->player()) return;
      // The first to hit becomes the prey, and others do not draw it away while he remains.
      // Monsters worth no experience get prey only here, since notice() finds them none.
      if (Hunt& hunt = hit.target.state<Hunt>(); !hunt.prey.get()) hunt.prey = hit.source->player();
    });
    offer("keepPeace", [this](std::optional<bool> on) { isPeace_ = on.value_or(true); });
    offer("addMonster", [this](const std::string& race, const Position& at) { return addMonster(race, at); });
  }

  /// One that does not stroll, and does not come back.
  std::uint32_t addMonster(const std::string& race, const Position& at) {
    Creature* monster = topic<Inhabitants>().spawn({.race = race, .at = at, .radius = 0});
    if (!monster) throw std::runtime_error("no " + race + " can stand at " + at.text());
    monster->spawn = nullptr;
    return monster->id();
  }

  void tick() override {
    // Destroyed monsters leave the list before the loop; those that are dead but not yet destroyed
    // are passed over by their health.
    std::erase_if(all_, [](const Ref<Creature>& monster) { return monster->isDestroyed(); });
    // By index, since a monster that enters during a hunt is pushed into all_, which would
    // invalidate iterators.
    for (std::size_t i = 0; i < all_.size(); ++i)
      if (all_[i]->health() > 0) hunt(*all_[i]);
  }

  // Asked again at each tick for the present prey too, so protected ground, another floor or
  // keepPeace ends a hunt that has begun.
  bool canHunt(const Creature& monster, const Player& player) const {
    return !isPeace_ && player.position().z == monster.position().z && sees(monster.position(), player.position()) &&
           player.health() > 0 && !player.isGameMaster() && !game().land().isProtected(player.position());
  }

  // Gives the first player in the game's list who is in reach, not the nearest.
  Player* notice(const Creature& monster) const {
    if (monster.monster->experience == 0) return nullptr;
    for (const Ref<Player>& player : game().players())
      if (canHunt(monster, *player) && isInReach(game(), monster.position(), player->position(), kNoticesWithin))
        return player.get();
    return nullptr;
  }

  void hunt(Creature& monster) {
    Hunt& hunt = monster.state<Hunt>();
    Player* prey = hunt.prey.get();
    // Prey that is lost is replaced in the same tick, or cleared when nobody is noticed.
    if (!prey || !canHunt(monster, *prey)) hunt.prey = prey = notice(monster);
    if (!prey) return;

    const std::int64_t now = clockMillis();
    const Position from = monster.position();
    if (isNear(from, prey->position())) {
      // Beside its prey it waits for the next blow and does not walk on.
      if (now < hunt.nextBlow) return;
      hunt.nextBlow = now + kBetweenBlows;
      return topic<Fights>().strike(monster, *prey, monster.monster->attack, elementOf(monster.monster->race));
    }
    if (now < hunt.nextStep) return;
    const auto step = stepTowards(game(), monster, prey->position());
    // Without a way it rests 500 ms instead of searching at every tick. A step lasts as long as
    // the ground it leaves demands, hence the position read before the move.
    hunt.nextStep =
        now + (step ? stepDuration(monster.data.speed, game().land().groundSpeed(from), *step) : kLooksAgainAfter);
    // A blow comes no sooner than 600 ms after the last step, and a longer pause stands. For a
    // step at 10,000, a nextBlow of 9,000 becomes 10,600, while 11,500 remains.
    hunt.nextBlow = std::max(hunt.nextBlow, now + kFirstBlowAfter);
    if (step) game().move(monster, stepped(from, *step));
  }

  std::vector<Ref<Creature>> all_;  // that can strike
  bool isPeace_ = false;            // for tests that only pass by
};

}  // namespace

TOPIC(monsters, Monsters)

}  // namespace qn::practice
