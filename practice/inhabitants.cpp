/*
 * Fills a town with its citizens and animals and keeps them strolling and talking. The constructor
 * turns the map's citizens and spawns into creatures in the game, each with an entry in all_, on
 * which everything else works. Calls of live move those who are due and let citizens speak to
 * everybody near, while hear reacts to a player's words. The two meet in an entry's partner: hear
 * sets it at a greeting, and live then keeps the citizen in place until the player has gone too
 * far away.
 */
#include "practice/inhabitants.h"

#include "engine/base/clock.h"
#include "engine/protocol/step.h"
#include "engine/system/data.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kCitizensSpeed = 110;
constexpr int kShortestRest = 800, kLongestRest = 5000;              // milliseconds between two steps
constexpr int kShortestSilence = 30'000, kLongestSilence = 120'000;  // between two sayings
constexpr int kEarshot = 3;                                          // squares at which a citizen talks with somebody

// Compares whole words, each cut at its first punctuation mark: "Hi, you" contains "hi", but
// "this" does not.
bool contains(std::string_view text, std::string_view word) {
  for (std::string_view each : words(text))
    if (equalsIgnoringCase(trim(each.substr(0, each.find_first_of("!?.,"))), word)) return true;
  return false;
}

}  // namespace

Inhabitants::Inhabitants(Game& game) : game_(game) {
  const TownMap& town = game_.land().town();
  // The entries keep pointers to these citizens, so the town's list must stay in place as long as
  // they do.
  for (const MapCitizen& citizen : town.citizens)
    settle({.name = citizen.name,
            .type = CreatureType::Npc,
            .outfit = citizen.outfit,
            .speed = kCitizensSpeed,
            .npcIcon = citizen.trades ? NpcIcon::Trade : NpcIcon::Chat},
           citizen.at, citizen.radius, &citizen);
  for (const MapSpawn& spawn : town.spawns) {
    CreatureData data{.name = spawn.race, .type = CreatureType::Monster};
    for (const MapMonster& monster : town.monsters)
      if (monster.race == spawn.race) data.speed = monster.speed;
    // Only the exact name counts, whatever else the search returns. A race without an outfit gets
    // an empty one.
    for (const Race& race : game_.land().types().racesByName(spawn.race))
      if (race.name == spawn.race) data.outfit = race.outfit.value_or(Outfit());
    for (int i = 0; i < spawn.count; ++i) settle(data, spawn.at, spawn.radius, nullptr);
  }
}

void Inhabitants::settle(CreatureData data, const Position& home, int radius, const MapCitizen* citizen) {
  data.id = game_.newId();
  data.healthPercent = 100;
  data.direction = Direction::South;
  // Several of a kind begin beside each other.
  Position at = home;
  // The home itself is tried first, then up to 50 random squares around it: for x = 100 and radius
  // 2, from 98 to 102. When none of them is free, the creature is left out.
  for (int tries = 0; tries < 50 && !game_.isFree(at); ++tries)
    at = {static_cast<std::uint16_t>(home.x + randomNumber(-radius, radius)),
          static_cast<std::uint16_t>(home.y + randomNumber(-radius, radius)), home.z};
  if (!game_.isFree(at)) return;
  const Ref<Creature> creature = make<Creature>(std::move(data));
  game_.enter(creature, at);
  all_.push_back({creature, home, radius, citizen});
}

void Inhabitants::live() {
  const std::int64_t now = clockMillis();
  std::erase_if(all_, [](const Inhabitant& each) { return each.creature->isDestroyed(); });
  for (Inhabitant& each : all_) {
    if (now < each.nextStep) continue;
    const Position& at = each.creature->position();
    const bool isSeen =
        std::ranges::any_of(game_.players(), [&](auto& player) { return sees(player->position(), at); });
    // nextStep stays as it is, so one whose time has come acts as soon as a player sees it.
    if (!isSeen) continue;

    each.nextStep = now + randomNumber(kShortestRest, kLongestRest);
    // A citizen in conversation neither strolls nor says anything of its own. A partner more than
    // 3 squares away or on another floor is forgotten without a farewell.
    if (Player* partner = each.partner.get()) {
      if (stepsBetween(partner->position(), at) <= kEarshot && partner->position().z == at.z) continue;
      each.partner = {};
    }
    stroll(each);
    if (!each.citizen || each.citizen->sayings.empty() || now < each.nextSaying) continue;
    const auto& sayings = each.citizen->sayings;
    // The first time only sets the timer, so that citizens do not all speak the moment they are
    // first seen.
    if (each.nextSaying > 0)
      game_.tell(at, event::Talk{each.creature->data.name, 0, MessageMode::Say,
                                 sayings[static_cast<std::size_t>(randomNumber(0, sayings.size() - 1))], 0, at});
    each.nextSaying = now + randomNumber(kShortestSilence, kLongestSilence);
  }
}

// Tries one random direction. If that way is barred, the creature stays where it is until its next
// turn.
void Inhabitants::stroll(Inhabitant& inhabitant) {
  const Position& from = inhabitant.creature->position();
  const Position to = stepped(from, static_cast<Direction>(randomNumber(0, 3)));
  // Nobody strolls off over stairs.
  const bool isWay = game_.land().passage(to, false).has_value();
  if (!isWay && stepsBetween(to, inhabitant.home) <= inhabitant.radius && game_.isFree(to))
    game_.move(*inhabitant.creature, to);
}

void Inhabitants::hear(Player& player, std::string_view text) {
  for (Inhabitant& each : all_) {
    const Position& at = each.creature->position();
    if (!each.citizen || at.z != player.position().z || stepsBetween(at, player.position()) > kEarshot) continue;
    // Each citizen in earshot answers for itself, so one greeting may start several conversations.
    // It also takes a citizen over from another player, and other words in the same text go
    // unanswered.
    if (contains(text, "hi") || contains(text, "hello")) {
      each.partner = &player;
      if (const auto direction = stepBetween(at, player.position())) game_.turn(*each.creature, *direction);
      answer(each, player, each.citizen->greeting);
    } else if (each.partner.get() == &player) {
      if (contains(text, "bye")) {
        each.partner = {};
        answer(each, player, each.citizen->farewell);
      }
      for (const auto& [word, speech] : each.citizen->answers)
        if (contains(text, word)) answer(each, player, speech);
    }
  }
}

// The text is a copy, so the placeholder stays in the map's own speech for the next player. Only
// this player gets the answer.
void Inhabitants::answer(const Inhabitant& citizen, Player& player, std::string text) const {
  text = replaceAll(text, "|PLAYERNAME|", player.data.name);
  player.send(event::Talk{citizen.creature->data.name, 0, MessageMode::NpcFrom, text, 0, citizen.creature->position()});
}

}  // namespace qn::practice
