/*
 * Holds the rules by which a list decides whom it shows, whom the search for a target passes over,
 * and who stands before whom. They keep no state of their own: fitsFilters() goes through the
 * table of filters with one flag for each, and ranksBefore() compares stored keys only, so a
 * creature that changes has no effect on the order until its key is renewed.
 */
#include "modules/game_battle/list_rules.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "modules/gamelib/players.h"

namespace qn::game_battle {
namespace {

using Who = const Creature&;

template <Vocation kVocation>
bool isOf(Who creature, Who) {
  return creature.isPlayer() && baseVocation(creature.vocation()) == kVocation;
}

bool isOfOwnGuild(Who creature, Who character) {
  // Without the test for None, two players who have no emblem at all would count as guild mates.
  return creature.isPlayer() && character.emblem() != Emblem::None && creature.emblem() == character.emblem();
}

}  // namespace

// The place in this table is also the index into HiddenKinds, so both have to keep the same order.
const HideFilter kHideFilters[] = {
    {"hidePlayers", [](Who creature, Who) { return creature.isPlayer(); }},
    {"hideNPCs", [](Who creature, Who) { return creature.isNpc(); }},
    {"hideMonsters", [](Who creature, Who) { return creature.isMonster(); }},
    {"hideSkulls", [](Who creature, Who) { return creature.isPlayer() && creature.skull() == Skull::None; }},
    {"hideParty", [](Who creature, Who) { return creature.isPlayer() && isInParty(creature); }},
    {"hideKnights", isOf<Vocation::Knight>},
    {"hidePaladins", isOf<Vocation::Paladin>},
    {"hideDruids", isOf<Vocation::Druid>},
    {"hideSorcerers", isOf<Vocation::Sorcerer>},
    {"hideMonks", isOf<Vocation::Monk>},
    {"hideSummons", [](Who creature, Who) { return creature.isMonster() && creature.masterId() > 0; }},
    {"hideMembersOwnGuild", isOfOwnGuild},
};

bool fitsFilters(const Creature& creature, const Creature& character, HiddenKinds hidden) {
  // These conditions hold whatever the filters say; the character never appears in his own list.
  if (&creature == &character || creature.isDead() || creature.position().z != character.position().z) return false;
  if (!creature.canBeSeen() || !character.tile()) return false;
  for (std::size_t i = 0; i < kHideFilterCount; ++i)
    if (hidden[i] && kHideFilters[i].hides(creature, character)) return false;
  return true;
}

bool isSpared(const Creature& creature) {
  if (creature.isNpc() || creature.creatureType() == CreatureType::SummonOwn) return true;
  // A summon is treated like its master, so one called by a party member is spared and one called
  // by a monster is not.
  const Creature& fighter = World::the().masterOrSelf(creature);
  const bool isMate = fighter.emblem() == Emblem::Green || isOfOwnGuild(fighter, *World::the().character());
  return fighter.isPlayer() && (session().isSafeFight() || isInParty(fighter) || isMate);
}

bool ranksBefore(const SortKeys& a, const SortKeys& b, SortType type) {
  // The id decides between equal keys, so no two creatures tie and the order is the same each
  // time.
  const auto by = [&](auto key) { return std::tie(a.*key, a.id) < std::tie(b.*key, b.id); };
  switch (type) {
    case SortType::Age:
      return by(&SortKeys::age);
    case SortType::Distance:
      return by(&SortKeys::distance);
    case SortType::Health:
      return by(&SortKeys::healthPercent);
    default:
      return by(&SortKeys::name);
  }
}

int distanceBetween(const Position& a, const Position& b) {
  // Neighbouring fields count as 0 on each axis, diagonals included: from 100, 100 to 104, 103 it
  // is 3 + 2 = 5.
  const auto between = [](int one, int other) { return std::max(std::abs(one - other) - 1, 0); };
  return between(a.x, b.x) + between(a.y, b.y);
}

}  // namespace qn::game_battle
