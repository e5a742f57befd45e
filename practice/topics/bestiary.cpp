/*
 * Counts kills for each player and race and answers the client's questions about them. At the
 * start it pairs the races with the town's monsters into kinds_, which stays unchanged from then
 * on, so pointers to its elements remain good. A kill passes through addKills, which raises the
 * count in the player's own Studies, pays charm points on completion and refreshes the tracker.
 * The answers derive a progress level from that count and reveal more about a creature the higher
 * it is. Bosses share the counting and tracking, but are left out of the categories, overviews and
 * creature pages.
 */
#include "practice/topics/bestiary.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "practice/topics/money.h"
#include "rules/bosses.h"

namespace qn::practice {
namespace {

// A race without an entry counts as not killed and not tracked. Each race has at most one entry,
// as ownStudy looks for it before it adds one.
struct Study {
  std::uint16_t raceId = 0;
  std::uint32_t kills = 0;
  bool isTracked = false;
};
DESCRIBE(Study, raceId, kills, isTracked)

struct Studies {
  static constexpr const char* kKeptAs = "bestiary";
  std::vector<Study> races;
};
DESCRIBE(Studies, races)

/// The one character who has hunted before.
constexpr const char* kHunter = "Wren";
// Looked up by the monster's race name. A name that the world lacks is passed over.
constexpr std::pair<const char*, int> kHuntersKills[] = {
    {"Rat", 14},         {"Cave Rat", 7},    {"Wolf", 12},        {"Bear", 21},
    {"Bat", 2},          {"Spider", 10},     {"Snake", 4},        {"Goblin", 11},
    {"Troll", 5},        {"Skeleton", 10},   {"Bandit", 31},      {"Young Dragon", 12},
    {"Old Whiskers", 5}, {"Grimtooth", 112}, {"Black Corwin", 9}, {"The Pale Warden", 6}};

// Level 2 means that one goal is reached, and level 3 that two are.
constexpr int kShowsValues = 2, kShowsHabits = 3;  // progress levels

// Only reads, and adds no entry for a race that the player has not met. Changes to the returned
// copy are lost; ownStudy is for those.
Study studyOf(const Player& player, std::uint16_t raceId) {
  if (const auto* studies = player.findState<Studies>())
    for (const Study& study : studies->races)
      if (study.raceId == raceId) return study;
  return {raceId};
}

// Adds the entry if it is missing. The reference points into the vector, so it must not be kept
// across another call, which may add an entry and move the rest.
Study& ownStudy(Player& player, std::uint16_t raceId) {
  std::vector<Study>& races = player.state<Studies>().races;
  const auto found = std::ranges::find(races, raceId, &Study::raceId);
  return found != races.end() ? *found : races.emplace_back(Study{raceId});
}

// Counts the limits that the chance falls short of, from 0 for the most common to 4 for the
// rarest. A chance of 10 is below 50 and 20 but not below 8 and 3, which gives 2.
std::uint8_t rarityOf(const MapLoot& loot) {
  constexpr int kLeastChances[] = {50, 20, 8, 3};
  return std::ranges::count_if(kLeastChances, [&](int least) { return loot.chance < least; });
}

std::string homeOf(const TownMap& town, const std::string& race) {
  std::vector<std::string> homes;
  for (const MapSpawn& spawn : town.spawns) {
    if (spawn.race != race) continue;
    // South is positive, as y grows southwards. The longer of the two distances decides: 10 east
    // and 5 north is "east". When both are equal, north or south wins.
    const int east = spawn.at.x - town.temple.x, south = spawn.at.y - town.temple.y;
    const char* side =
        std::abs(east) > std::abs(south) ? (east > 0 ? "east" : "west") : (south > 0 ? "south" : "north");
    const auto home =
        fmt::format("{} {} of {}'s temple.", spawn.at.z > 7 ? "Below ground," : "In the open,", side, town.name);
    // Many spawns can lie on the same side, and each sentence should appear once.
    if (!std::ranges::count(homes, home)) homes.push_back(home);
  }
  return homes.empty() ? "Far from here." : join(homes, " ");
}

}  // namespace

// A boss takes the goals of its category. Should the category not be found, its own goals from the
// lore hold, as for other races.
const KillGoals& Bestiary::Kind::goals() const {
  const BossCategory* boss = lore().boss ? bossCategory(*lore().boss) : nullptr;
  return boss ? boss->goals : lore().goals;
}

void Bestiary::start() {
  // A race enters only if the town has a monster of it and it has a category. The check for an
  // empty category must come before substr(1), which throws on an empty string. Nothing sorts
  // kinds_ afterwards, so its order is that in which racesByName returns the races. Each kind
  // points at the town's own monster, which has to stay where it is.
  for (const Race& race : game().land().types().racesByName(""))
    for (const MapMonster& monster : game().land().town().monsters)
      if (monster.race == race.name && !race.category.empty())
        kinds_.push_back({race.id, toUpper(race.category.substr(0, 1)) + race.category.substr(1), &monster});

  hear(&Bestiary::onCategories);
  hear(&Bestiary::onOverview);
  hear(&Bestiary::onCreature);
  hear(&Bestiary::onTracking);
  // Monsters are compared by address, not by name. A death without a killer, or by one who is no
  // player, counts for nobody. The boosted boss can be recognised by address too, since
  // boostedBoss points into the same kinds_.
  game().killed.add([this](Creature& dead, Creature* by) {
    const auto kind = std::ranges::find(kinds_, dead.monster, &Kind::monster);
    if (kind != kinds_.end() && by && by->player())
      addKills(*by->player(), *kind, &*kind == boostedBoss() ? kBoostedKills : 1);
  });
  // Adds the count as it is given, without the bonus for the boosted boss. An unknown race throws
  // before anything changes.
  offer("addKills", [this](const std::string& name, const std::string& race, std::uint32_t count) {
    const auto kind = std::ranges::find(kinds_, race, [](const Kind& each) { return each.monster->race; });
    if (kind == kinds_.end()) throw std::runtime_error("there is no race called " + race);
    addKills(game().player(name), *kind, count);
  });
}

// The first addKills creates the Studies, and from then on the check in the first line keeps a
// later login from adding the same kills again. As they go through addKills, completed races pay
// their charm points here too.
void Bestiary::login(Player& player) {
  if (player.name() != kHunter || player.findState<Studies>()) return;
  for (const auto& [race, kills] : kHuntersKills)
    for (const Kind& kind : kinds_)
      if (kind.monster->race == race) addKills(player, kind, kills);
}

// Null for a race that is not among the kinds, which callers must check, as the id comes straight
// from a request.
const Bestiary::Kind* Bestiary::kind(std::uint16_t raceId) const {
  const auto found = std::ranges::find(kinds_, raceId, &Kind::id);
  return found == kinds_.end() ? nullptr : &*found;
}

std::uint32_t Bestiary::kills(const Player& player, const Kind& kind) const { return studyOf(player, kind.id).kills; }

bool Bestiary::isTracked(const Player& player, const Kind& kind) const { return studyOf(player, kind.id).isTracked; }

// Zero kills are a case of their own, because one more than no goals would already give 1. With
// goals of 5, 50 and 100, 60 kills reach two and give level 3.
int Bestiary::progressLevel(const Player& player, const Kind& kind) const {
  const std::uint32_t count = kills(player, kind);
  return count == 0 ? 0 : 1 + goalsReached(count, kind.goals());
}

const Bestiary::Kind* Bestiary::boostedBoss() const {
  std::vector<const Kind*> bosses;
  for (const Kind& kind : kinds_)
    if (kind.lore().boss) bosses.push_back(&kind);
  // The number of whole days since 1970 picks the boss, so it changes at midnight UTC and they
  // take turns in the order of kinds_. On day 20,000 with three bosses the remainder is 2, the
  // third one. The check for an empty list also keeps the remainder from dividing by zero.
  return bosses.empty() ? nullptr : bosses[unixTime() / 86400 % bosses.size()];
}

void Bestiary::addKills(Player& player, const Kind& kind, std::uint32_t count) {
  // Must be taken before the count rises. Charm points are paid only when this very call crosses
  // into completion, so further kills pay nothing, and one large count that skips levels pays
  // once.
  const int before = progressLevel(player, kind);
  ownStudy(player, kind.id).kills += count;
  if (!kind.lore().boss && before < kCompleted && progressLevel(player, kind) == kCompleted)
    for (ResourceType balance : {ResourceType::CharmPoints, ResourceType::CharmPointsMaximum})
      topic<Money>().add(player, balance, kind.lore().charmPoints);
  if (isTracked(player, kind)) sendTracker(player, kind.lore().boss.has_value());
}

// Sends the whole list of one sort, either bosses or other races, and also when it is empty, as
// after the last race in it is no longer tracked.
void Bestiary::sendTracker(Player& player, bool ofBosses) const {
  event::CyclopediaTracker tracker{ofBosses};
  for (const Kind& kind : kinds_)
    if (kind.lore().boss.has_value() == ofBosses && isTracked(player, kind))
      tracker.entries.push_back({kind.id, kills(player, kind), kind.goals()[0], kind.goals()[1], kind.goals()[2], 1});
  player.send(tracker);
}

// The map gathers the races of a category and also puts the categories in order of their names. A
// race counts as unlocked from the first kill on. The tracker of ordinary races follows the
// answer.
void Bestiary::onCategories(Player& player, const request::RequestBestiaryCategories&) {
  std::map<std::string, event::BestiaryCategory> byName;
  for (const Kind& kind : kinds_) {
    if (kind.lore().boss) continue;
    event::BestiaryCategory& category = byName[kind.category];
    category.name = kind.category;
    ++category.creatureCount;
    category.unlockedCount += kills(player, kind) > 0;
  }
  event::BestiaryCategories answer;
  for (const auto& [name, category] : byName) answer.categories.push_back(category);
  player.send(answer);
  sendTracker(player, false);
}

/// A search gives away no race that he has never met.
void Bestiary::onOverview(Player& player, const request::RequestBestiaryOverview& asked) {
  event::BestiaryOverview answer{asked.name};
  for (const Kind& kind : kinds_) {
    const auto level = static_cast<std::uint8_t>(progressLevel(player, kind));
    // In a search the ids come from the client, so those at level 0 are dropped. A category lists
    // its unmet races too, with level 0.
    const bool isMeant =
        asked.search ? level > 0 && std::ranges::count(asked.raceIds, kind.id) : kind.category == asked.name;
    if (isMeant && !kind.lore().boss) answer.races.push_back({kind.id, level});
  }
  player.send(answer);
}

void Bestiary::onCreature(Player& player, const request::RequestBestiaryCreature& asked) {
  const Kind* race = kind(asked.raceId);
  // No answer goes out for an unknown race or a boss.
  if (!race || race->lore().boss) return;
  const MapMonster& monster = *race->monster;
  const MapLore& lore = race->lore();
  const int level = progressLevel(player, *race);
  event::BestiaryCreature answer{race->id,      lore.occurrence, lore.stars,    kills(player, *race),
                                 lore.goals[0], lore.goals[1],   lore.goals[2], static_cast<std::uint8_t>(level)};
  for (const MapLoot& loot : monster.loot) {
    const std::uint8_t rarity = rarityOf(loot);
    // Rarities 0 and 1 are known from level 2, 2 and 3 from level 3, and 4 from level 4. For the
    // rest the client gets item 0, but still learns the rarity and whether there can be several.
    const bool isKnown = level >= kShowsValues + rarity / 2;
    answer.loot.push_back({isKnown ? loot.item : std::uint16_t{}, rarity, loot.count > 1});
  }
  if (level >= kShowsValues) {
    answer.hitPoints = monster.health;
    answer.experience = monster.experience;
    answer.speed = monster.speed;
    answer.armour = monster.defense;
    // Divided as a floating-point number, since whole numbers would lose the fraction: a defense
    // of 35 gives 1.75.
    answer.mitigation = monster.defense / 20.0;
    answer.charmPoints = lore.charmPoints;
    answer.attackMode = lore.isRanged;
  }
  if (level >= kShowsHabits) {
    answer.resistances = lore.resistances;
    answer.locationText = homeOf(game().land().town(), monster.race);
  }
  player.send(answer);
}

// Only a race with at least one kill can be tracked or untracked; otherwise nothing changes and
// nothing is sent. The flag is set first, because sendTracker builds its list from it.
void Bestiary::onTracking(Player& player, const request::SetRaceTracking& asked) {
  const Kind* race = kind(asked.raceId);
  if (!race || kills(player, *race) == 0) return;
  ownStudy(player, race->id).isTracked = asked.tracked;
  sendTracker(player, race->lore().boss.has_value());
}

TOPIC(bestiary, Bestiary)

}  // namespace qn::practice
