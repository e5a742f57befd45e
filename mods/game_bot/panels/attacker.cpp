/*
 * Each run() surveys the creatures around, takes the reachable one with the highest priority,
 * attacks it, and then casts, loots or moves. The survey is made anew each time; what lasts
 * between runs are the rules, the corpse queue and the times of the last attack, spell and rune,
 * all on the clock of set_.now(). Loot and movement compete for the same walk, so a run that has a
 * corpse to see to leaves the target's distance alone.
 */
#include "mods/game_bot/panels/attacker.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "mods/game_bot/functions/map_functions.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/hunt.h"

namespace qn::game_bot {
namespace {

constexpr int kLongestWay = 10, kLootsWithin = 6;            // squares
constexpr int kAttacksAnewAfter = 15'000, kAfterWalk = 300;  // milliseconds
constexpr double kTooDangerousToLoot = 8, kTooDangerousToChase = 10;

// From here down each set of options passes over more obstacles than the one before, and walks
// list them in that order.
constexpr PathOptions kInSight{.allowOnlyVisibleTiles = true};
constexpr PathOptions kOverFields{.ignoreNonPathable = true, .allowOnlyVisibleTiles = true};
constexpr PathOptions kThroughAll{.ignoreCreatures = true, .ignoreNonPathable = true, .allowOnlyVisibleTiles = true};

/// Out of the straight line in which a neighbour's waves and beams hit.
void stepAside(const LocalPlayer& player, const Position& from) {
  using enum Direction;
  // isAbove also holds for a square below. With the player at (10, 10) and the neighbour at (10,
  // 9) it is true and isBeside false, so East is tried, then West. On a diagonal both are false,
  // and he is out of the line already.
  const bool isAbove = from.x == player.position().x, isBeside = from.y == player.position().y;
  if (isAbove == isBeside) return;
  for (Direction side : {isAbove ? East : North, isAbove ? West : South})
    if (player.canWalk(side)) {
      session().send(request::Walk{side});
      return;
    }
}

}  // namespace

std::optional<TargetRule> Attacker::ruleFor(const Creature& creature) const {
  const Position &here = character().position(), &there = creature.position();
  const TargetCandidate prospect{creature.name(), creature.isPlayer(), creature.healthPercent(),
                                 stepsBetween(here, there)};
  // The path search is handed over as a function, so select() decides for which range it runs. For
  // a range of 3 it searches up to 5 but accepts a path of at most 4 steps.
  return rules_.select(prospect, [&](int range) {
    PathOptions options = kOverFields;
    options.ignoreCost = true;
    const auto path = findApproach(here, there, range + 2, {options, 1});
    return path && std::ssize(*path) <= range + 1;
  });
}

double Attacker::priorityOf(const Creature& creature, const TargetRule& rule) const {
  const Position& here = character().position();
  PathOptions ontoIt = kOverFields;
  ontoIt.ignoreLastCreature = true;
  // First a path onto the creature's own square, then one that ends next to it. Without either the
  // result is -1, which survey() never takes as a target.
  auto path = findApproach(here, creature.position(), kLongestWay, {ontoIt});
  if (!path) path = findApproach(here, creature.position(), kLongestWay, {kOverFields, 1});
  return path ? targetPriority(rule, creature.healthPercent(), path->size(), &creature == session().attackedCreature())
              : -1;
}

Attacker::Survey Attacker::survey() const {
  Survey survey;
  for (Creature* creature : world().spectators(character().position())) {
    if (creature->isNpc() || creature->isLocalPlayer()) continue;
    const auto rule = ruleFor(*creature);
    const double priority = rule ? priorityOf(*creature, *rule) : -1;
    creature->setField("attackingPriority", priority);
    // Set even when no rule fits the creature, as run() goes looting without a fight only when
    // nobody is around. Danger likewise counts creatures that have a rule but cannot be reached.
    survey.hasCandidates = true;
    if (rule) survey.danger += rule->danger;
    // On equal priorities the creature seen first stays the target.
    if (priority < 0 || priority <= survey.priority) continue;
    survey.priority = priority;
    survey.target = creature;
    survey.rule = *rule;
  }
  return survey;
}

void Attacker::run() {
  const LocalPlayer& player = character();
  const bool isSpent = set_.hunt().isSpent();
  // Comes before the early returns, so the creatures' "attackingPriority" fields are renewed even
  // in a run that does nothing else.
  const Survey around = survey();
  const Creature* followed = session().followedCreature();
  if ((followed && creatureInSight(followed->creatureId())) || corpses_.isWaiting()) return;
  if (!around.hasCandidates || player.hasState(PlayerState::Pz)) {
    if (!isSpent) corpses_.step();
    return;
  }
  if (!around.target) return;

  Creature& target = *around.target;
  const bool isNew = &target != session().attackedCreature();
  const bool isFar = stepsBetween(player.position(), target.position()) > 1;
  if (isSpent && isFar && session().chaseMode() == ChaseMode::ChaseOpponent) {  // the game would lead him to it
    if (!isNew) session().attack(nullptr);
    return;
  }
  // A monster still under attack after 15 seconds is let go and attacked again, and that run ends
  // there. A new target is attacked without a spell, but the run goes on to loot or walk.
  if (isNew || (!target.isPlayer() && attackedAt_ + kAttacksAnewAfter < set_.now())) {
    if (!isNew) session().attack(nullptr);
    session().attack(&target);
    attackedAt_ = set_.now();
    if (!isNew) return;
  } else {
    castAt(target, around.rule);
  }

  // The order matters: corpses_.step() has effects, and is reached only when he may walk at all
  // and the danger is below 8.
  if (isSpent || isPlayerLeading(set_) || (around.danger < kTooDangerousToLoot && corpses_.step())) return;
  target.setField("ignoreByWaypoints", around.rule.dontWalk);
  if (around.rule.dontWalk) {
    corpses_.step();
    return;
  }
  const bool walks = around.rule.keepDistance ? keepDistance(around) : closeIn(target, around.rule);
  if (walks && !target.isPlayer()) set_.delay(kAfterWalk);
}

void Attacker::castAt(const Creature& target, const TargetRule& rule) {
  if (character().healthPercent() <= 30) return;  // leave the cooldown to healing
  const std::int64_t now = set_.now();
  // The time is noted only when the spell was said, so a failed one is tried again in the next
  // run. The rune has its own time, and both can go out in one run.
  if (now > spellAt_ + 1000 && saySpell(set_, rule.attackSpell, 1500)) spellAt_ = now;
  if (rule.attackItem >= kFirstItemId && now > runeAt_ + 1000 &&
      useRune(set_, static_cast<std::uint16_t>(rule.attackItem), &target, 1500))
    runeAt_ = now;
}

bool Attacker::keepDistance(const Survey& around) const {
  const Creature& target = *around.target;
  // A weak target is run down: at 25 percent health or less, with danger below 10, the wanted
  // distance drops to 1.
  const bool chases = around.rule.chase && target.healthPercent() <= 25 && around.danger < kTooDangerousToChase;
  const int wanted = chases ? 1 : around.rule.distance;
  const int distance = stepsBetween(character().position(), target.position());
  // One square of slack avoids constant steps: with a wanted distance of 4 he stays at 4 and 5,
  // and walks at 3 or 6. The last attempt below also accepts 6.
  if (distance == wanted || distance == wanted + 1) return false;
  return autoWalkAnyhow(target.position(), kLongestWay,
                        {{.options = kInSight, .margins = {{wanted, wanted + 1}}},
                         {.options = kOverFields, .margins = {{wanted, wanted + 1}}},
                         {.options = kThroughAll, .margins = {{wanted, wanted + 2}}}});
}

bool Attacker::closeIn(const Creature& target, const TargetRule& rule) const {
  const LocalPlayer& player = character();
  if (stepsBetween(player.position(), target.position()) > 1)
    return autoWalkAnyhow(target.position(), kLongestWay, {{kInSight, 1}, {kOverFields, 1}, {kOverFields, 2}});
  if (rule.avoidAttacks) stepAside(player, target.position());
  // False even after a side step, so run() adds no delay for it.
  return false;
}

bool Attacker::wantsLootOf(const Creature& creature) const {
  const Position& here = character().position();
  if (!creature.isMonster() || creature.position().z != here.z) return false;
  // The distance is tested first, which spares the path search of ruleFor() for creatures too far
  // away.
  const auto rule = stepsBetween(here, creature.position()) <= kLootsWithin ? ruleFor(creature) : std::nullopt;
  return rule && rule->loot;
}

}  // namespace qn::game_bot
