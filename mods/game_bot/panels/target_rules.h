#pragma once

#include <functional>

#include "mods/game_bot/panels/config_texts.h"

// Which creature the attacking panel goes for.

namespace qn::game_bot {

struct TargetRule {
  double priority = 0, danger = 0, minHealth = 0, maxHealth = 0;
  int maxDistance = 5, distance = 0;
  bool keepDistance = false, avoidAttacks = false, chase = false, loot = false, monstersOnly = true, dontWalk = false;
  int attackItem = 0;
  std::string attackSpell;

  /// None for one that attacks nobody, or lacks one of its first four numbers.
  static std::optional<TargetRule> of(const Value& record);
};

/// A possible target, as the rules see it.
struct TargetCandidate {
  std::string name;
  bool isPlayer = false;
  int healthPercent = 100, distance = 0;
};

class TargetRules {
 public:
  /// Whether a short way leads to a creature that is within this range.
  using IsReachable = std::function<bool(int range)>;

  TargetRules() = default;
  explicit TargetRules(const TargetList& list);

  /// The first that applies of those named "rat" and "rat1" to "rat5"; "*" serves only creatures that have none.
  std::optional<TargetRule> select(const TargetCandidate& prospect, const IsReachable& isReachable) const;

 private:
  std::map<std::string, std::optional<TargetRule>> rules_;
};

/// The highest is attacked. `steps` is the length of the way to the creature.
double targetPriority(const TargetRule& rule, int healthPercent, std::size_t steps, bool isAttacked);

}  // namespace qn::game_bot
