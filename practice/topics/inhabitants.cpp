/*
 * Fills the town with citizens and monsters when the game opens, and lets them wander near their
 * homes. populate() builds the citizens itself and the monsters through spawn(); both end in
 * settle(), which finds a free square, records the creature in all_ and brings it into the game.
 * From then on tick() drops destroyed creatures from all_ and lets those near a player take a
 * random step through stroll().
 */
#include "practice/topics/inhabitants.h"

#include "engine/base/clock.h"
#include "engine/protocol/step.h"
#include "engine/system/data.h"

namespace qn::practice {

constexpr std::uint16_t kCitizensSpeed = 110;
constexpr int kShortestRest = 800, kLongestRest = 5000;  // milliseconds between two steps

void Inhabitants::start() {
  game().opened.add([this] { populate(); });
}

void Inhabitants::populate() {
  const TownMap& town = game().land().town();
  for (const MapCitizen& citizen : town.citizens) {
    const auto creature = make<Creature>(CreatureData{.name = citizen.name,
                                                      .type = CreatureType::Npc,
                                                      .healthPercent = 100,
                                                      .outfit = citizen.outfit,
                                                      .speed = kCitizensSpeed,
                                                      .npcIcon = citizen.trades ? NpcIcon::Trade : NpcIcon::Chat});
    // Points into the town's own list, which must stay in place as long as the creature lives.
    creature->citizen = &citizen;
    settle(creature, citizen.at, citizen.radius);
  }
  for (const MapSpawn& each : town.spawns)
    for (int i = 0; i < each.count; ++i) spawn(each);
}

Creature* Inhabitants::spawn(const MapSpawn& spawn, const Creature* master) {
  const auto& monsters = game().land().town().monsters;
  const auto monster = std::ranges::find(monsters, spawn.race, &MapMonster::race);
  if (monster == monsters.end()) return nullptr;
  CreatureData data{.name = spawn.race, .type = CreatureType::Monster, .healthPercent = 100, .speed = monster->speed};
  // The lookup may return several races, so the name must match exactly. Without an outfit of its
  // own the creature gets a default one.
  for (const Race& race : game().land().types().racesByName(spawn.race))
    if (race.name == spawn.race) data.outfit = race.outfit.value_or(Outfit());
  if (master) {
    data.type = CreatureType::SummonOther;
    // The master must have been settled already, as settle() is what gives ids to creatures made
    // here.
    data.masterId = master->id();
  }
  const auto creature = make<Creature>(std::move(data), monster->health);
  creature->monster = &*monster;
  // Keeps the address of the argument, so callers must not pass a temporary.
  creature->spawn = &spawn;
  return settle(creature, spawn.at, spawn.radius);
}

Creature* Inhabitants::settle(const Ref<Creature>& creature, const Position& home, int radius) {
  creature->data.id = game().newId();
  creature->data.direction = Direction::South;
  // Several of a kind begin beside each other.
  Position at = home;
  // Home is tried first, then up to 50 random squares around it. If the last one is taken too, the
  // creature is given up and never recorded.
  for (int tries = 0; tries < 50 && !game().isFree(at); ++tries)
    at = {static_cast<std::uint16_t>(home.x + randomNumber(-radius, radius)),
          static_cast<std::uint16_t>(home.y + randomNumber(-radius, radius)), home.z};
  if (!game().isFree(at)) return nullptr;
  all_.push_back({creature, home, radius});
  game().enter(creature, at);
  return creature.get();
}

void Inhabitants::tick() {
  const std::int64_t now = clockMillis();
  std::erase_if(all_, [](const Inhabitant& each) { return each.creature->isDestroyed(); });
  // Counts by index because a step may add inhabitants: growing a deque invalidates iterators but
  // not references. One destroyed during this loop is still listed, hence the second check.
  for (std::size_t i = 0; i < all_.size(); ++i) {
    Inhabitant& each = all_[i];
    if (now < each.nextStep || each.creature->isDestroyed() || !isNearSomebody(each)) continue;
    // The rest begins even if no step follows, so a blocked creature does not try again at every
    // tick.
    each.nextStep = now + randomNumber(kShortestRest, kLongestRest);
    if (!game().strolling(*each.creature)) stroll(each);
  }
}

/// Also when he has just strolled out of sight, or he would not come back.
bool Inhabitants::isNearSomebody(const Inhabitant& inhabitant) const {
  return game().isSeen(inhabitant.creature->position()) ||
         std::ranges::any_of(game().players(), [&](const Ref<Player>& player) {
           return isWithin(player->position(), inhabitant.home, kSightX + inhabitant.radius);
         });
}

void Inhabitants::stroll(const Inhabitant& inhabitant) {
  const Position& from = inhabitant.creature->position();
  const Position to = stepped(from, static_cast<Direction>(randomNumber(0, 3)));
  // Strolling creatures avoid stairs, and one that was lured away walks back.
  const bool isWay = game().land().passage(to, false).has_value();
  // With a radius of 3, one who was lured 10 steps away may go to 10 or nearer, but not to 11. The
  // limit shrinks with each step towards home until it is 3 again.
  const int farthest = std::max<int>(inhabitant.radius, stepsBetween(from, inhabitant.home));
  if (!isWay && stepsBetween(to, inhabitant.home) <= farthest && game().isFree(to))
    game().move(*inhabitant.creature, to);
}

TOPIC(inhabitants, Inhabitants)

}  // namespace qn::practice
