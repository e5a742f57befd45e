// Who uses the obelisk on himself may pay soulseals to fight any creature. Its death by his hand masters its race.

#include "engine/protocol/messages/tasks.h"
#include "practice/sight.h"
#include "practice/topics/bestiary.h"
#include "practice/topics/inhabitants.h"
#include "practice/topics/money.h"

namespace qn::practice {
namespace {

// Sells fights against single creatures and records which races a player has mastered. The obelisk
// sends the list of seals, and onFight checks the chosen race again, spawns it beside the player
// and ties it to him with a Challenge. The killed handler reads that Challenge to credit the
// victor, while tick() removes creatures whose challenger is gone, dead or out of sight.
constexpr std::uint16_t kObelisk = 47367;

/// From harmless to challenging: with so much experience a category begins, and so many seals a fight costs.
constexpr struct {
  // The thresholds must rise from 0: sealOf counts how many are reached and takes the last of
  // these as the category.
  std::uint32_t experience;
  std::uint16_t price;
} kCategories[] = {{0, 1}, {5, 2}, {30, 5}, {100, 10}, {300, 20}, {1000, 40}};

struct Mastered {
  static constexpr const char* kKeptAs = "soulPit";
  std::vector<std::uint16_t> raceIds;
};
DESCRIBE(Mastered, raceIds)

/// Of a creature that was called.
struct Challenge {
  // Only a kill by this player counts; anyone else's ends the fight without mastery.
  std::uint32_t characterId = 0;
  std::uint16_t raceId = 0;
};

event::Soulseal sealOf(Player& player, const Bestiary::Kind& kind) {
  std::uint8_t category = 0;
  // Adds one for each threshold reached. An experience of 150 passes 0, 5, 30 and 100, which makes
  // category 4 at a price of 10. The first threshold is 0, so the category is at least 1 and the
  // index below is valid.
  for (const auto& each : kCategories) category += kind.monster->experience >= each.experience;
  return {.raceId = kind.id,
          .category = category,
          .soulsealPoints = kCategories[category - 1].price,
          .done = std::ranges::count(player.state<Mastered>().raceIds, kind.id) > 0};
}

class SoulPit : public Topic {
  void start() override {
    hear(&SoulPit::onFight);
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      if (place.item->id() != kObelisk) return false;
      if (target.creature != &player) throw Refusal("Use the obelisk on yourself.");
      event::SoulsealsData list;
      for (const Bestiary::Kind& kind : topic<Bestiary>().kinds())
        if (!kind.lore().boss) list.seals.push_back(sealOf(player, kind));
      player.send(list);
      return true;
    });
    game().killed.add([](Creature& dead, Creature* by) {
      const Challenge* challenge = dead.findState<Challenge>();
      Player* victor = by ? by->player() : nullptr;
      if (!challenge || !victor || victor->id() != challenge->characterId) return;
      victor->state<Mastered>().raceIds.push_back(challenge->raceId);
      victor->tell(MessageMode::Game, "You have unlocked the Animus Mastery of this creature: " + dead.name() + ".");
    });
  }

  /// What was called stays only while its challenger stands before it.
  void tick() override {
    std::erase_if(called_, [this](const Weak<Creature>& each) {
      // Already gone or dead, so it only has to be forgotten, not sent away.
      if (!each || each->health() == 0) return true;
      const Creature* challenger = game().creature(each->state<Challenge>().characterId);
      if (challenger && challenger->health() > 0 && sees(challenger->position(), each->position())) return false;
      game().leave(*each.get());
      return true;
    });
  }

  void onFight(Player& player, const request::FightSoulseal& fight) {
    const Bestiary::Kind* kind = topic<Bestiary>().kind(fight.raceId);
    if (!kind || kind->lore().boss) throw Refusal("This creature does not answer the obelisk.");
    const event::Soulseal seal = sealOf(player, *kind);
    if (seal.done) throw Refusal("You have already mastered this creature.");
    if (player.has(PlayerState::Pz)) throw Refusal("You cannot fight in a protection zone.");
    Money& money = topic<Money>();
    // Checked ahead of the spawn, but spent only at the end, so a fight that finds no room costs
    // nothing.
    if (money.balance(player, ResourceType::Soulseals) < seal.soulsealPoints)
      throw Refusal("You do not have enough soulseals.");
    Creature* called = topic<Inhabitants>().spawn({.race = kind->monster->race, .at = player.position(), .radius = 1});
    if (!called) throw Refusal("There is no room for a fight.");
    called->spawn = nullptr;  // it does not come back
    // Both the reward and tick() depend on this, so it is set before the creature joins the list.
    called->state<Challenge>() = {player.id(), kind->id};
    called_.push_back(called);
    money.spend(player, ResourceType::Soulseals, seal.soulsealPoints);
  }

  // Weak references, so the list does not keep a creature alive; tick() clears out the empty ones.
  std::vector<Weak<Creature>> called_;
};

}  // namespace

TOPIC(soul_pit, SoulPit)

}  // namespace qn::practice
