#pragma once

#include "mods/game_bot/panels/corpse_queue.h"
#include "mods/game_bot/panels/target_rules.h"

namespace qn::game_bot {

/// What the attacking panel does: it chooses a target by its rules, attacks it, keeps its distance, and goes for loot.
class Attacker {
 public:
  explicit Attacker(ScriptSet& set) : set_(set), corpses_(set), attackedAt_(set.now()) {}

  void setRules(TargetRules rules) { rules_ = std::move(rules); }
  /// One run of the panel's macro.
  void run();
  /// Whether the corpse is to be looted that this creature leaves as it vanishes.
  bool wantsLootOf(const Creature& creature) const;
  CorpseQueue& corpses() { return corpses_; }

 private:
  struct Survey {
    bool hasCandidates = false;
    double danger = 0, priority = -1;
    Ref<Creature> target = {};
    TargetRule rule = {};
  };
  Survey survey() const;
  std::optional<TargetRule> ruleFor(const Creature& creature) const;
  double priorityOf(const Creature& creature, const TargetRule& rule) const;

  void castAt(const Creature& target, const TargetRule& rule);
  // True when a walk has begun.
  bool keepDistance(const Survey& survey) const;
  bool closeIn(const Creature& target, const TargetRule& rule) const;

  ScriptSet& set_;
  TargetRules rules_;
  CorpseQueue corpses_;
  std::int64_t attackedAt_, spellAt_ = 0, runeAt_ = 0;
};

}  // namespace qn::game_bot
