/*
 * Decides which rule of a target list governs a creature and rates creatures against each other.
 * TargetRules converts the records once, when it is built, and select then works on typed rules.
 * An entry that cannot be used stays in the map as an empty rule, so the creature still counts as
 * having rules of its own. A chosen rule is what targetPriority needs to score a creature.
 */
#include "mods/game_bot/panels/target_rules.h"

#include <algorithm>

#include "engine/base/convert.h"

namespace qn::game_bot {
namespace {

bool applies(const TargetRule& rule, const TargetCandidate& prospect, const TargetRules::IsReachable& isReachable) {
  if (prospect.isPlayer && rule.monstersOnly) return false;
  if (prospect.healthPercent < rule.minHealth || prospect.healthPercent > rule.maxHealth) return false;
  // With the default distance of 5, a chase rule reaches 7 squares below 25 percent health; at
  // exactly 25 it stays at 5.
  const int range = rule.maxDistance + (rule.chase && prospect.healthPercent < 25 ? 2 : 0);
  // The way is looked at last, after the cheaper checks have passed.
  return prospect.distance <= range && isReachable(range);
}

}  // namespace

std::optional<TargetRule> TargetRule::of(const Value& record) {
  const Record& given = record.record();
  for (const char* needed : {"priority", "danger", "minHealth", "maxHealth"})
    if (!given.get(needed).isNumber()) return std::nullopt;
  if (!given.get("attack").isTrue()) return std::nullopt;
  const auto whole = [&](const char* name, int otherwise) {
    return given.get(name).isNumber() ? int{fromValue<std::uint16_t>(given.get(name))} : otherwise;
  };
  // A record without monstersOnly spares players: that field must be false outright to let them
  // in.
  return TargetRule{.priority = given.get("priority").number(),
                    .danger = given.get("danger").number(),
                    .minHealth = given.get("minHealth").number(),
                    .maxHealth = given.get("maxHealth").number(),
                    .maxDistance = whole("maxDistance", 5),
                    .distance = whole("distance", 0),
                    .keepDistance = given.get("keepDistance").isTrue(),
                    .avoidAttacks = given.get("avoidAttacks").isTrue(),
                    .chase = given.get("chase").isTrue(),
                    .loot = given.get("loot").isTrue(),
                    .monstersOnly = given.get("monstersOnly") != Value(false),
                    .dontWalk = given.get("dontWalk").isTrue(),
                    .attackItem = whole("attackItem", 0),
                    .attackSpell = given.get("attackSpell").text()};
}

TargetRules::TargetRules(const TargetList& list) {
  for (const auto& [key, rule] : list.rules) rules_[key] = TargetRule::of(rule);
}

std::optional<TargetRule> TargetRules::select(const TargetCandidate& prospect, const IsReachable& isReachable) const {
  const std::string name = toLower(prospect.name);
  std::vector<const std::optional<TargetRule>*> offered;
  // The order decides, not the priority: "rat" is tried before "rat1", whatever their numbers.
  for (const char* digit : {"", "1", "2", "3", "4", "5"})
    if (const auto own = rules_.find(name + digit); own != rules_.end()) offered.push_back(&own->second);
  // Unusable rules count as offered too, so a rule with attack off shields its creature from "*".
  if (const auto any = rules_.find("*"); offered.empty() && any != rules_.end()) offered.push_back(&any->second);
  for (const auto* rule : offered)
    if (*rule && applies(**rule, prospect, isReachable)) return *rule;
  return std::nullopt;
}

double targetPriority(const TargetRule& rule, int healthPercent, std::size_t steps, bool isAttacked) {
  // Priority 1 with chase, attacked, at 10 percent and 3 steps: 1 + 1 + 3, then 1 for the distance
  // and 4 for health make 10, so 100.
  double points = rule.priority + (isAttacked ? 1 : 0) + (rule.chase && healthPercent <= 25 ? 3 : 0);
  for (std::size_t atMost : {4u, 2u, 1u}) points += steps <= atMost;
  for (int atMost : {75, 50, 25, 10}) points += healthPercent <= atMost;
  return points * 10;
}

}  // namespace qn::game_bot
