#pragma once

#include "practice/topic.h"
#include "rules/spells.h"

namespace qn::practice {

/// A spell in the moment in which it is cast.
struct Cast {
  Player& caster;
  const Spell& spell;
  std::string parameter;  // in lower case and without quotes; empty without one
};

/// Said words of the spell catalogue: who may cast them, what they cost, and their cooldowns. What a spell does is up
/// to those who hear `cast`.
class Casting : public Topic {
 public:
  /// He may cast it and has paid nothing yet. Throw a Refusal to forbid it (no target, not learnt), and answer false.
  Claim<const Cast&> checking;
  /// It is paid for, and its words have been heard.
  Hook<const Cast&> cast;

  /// Uses up the rune that lies there, and starts the cooldowns of its spell. Throws a Refusal while these run.
  void spendRune(Player& player, const Place& place) const;

 private:
  void start() override;
  void login(Player& player) override;
  bool onSaying(Player& player, const Words& words);
  void checkCaster(Player& player, const Spell& spell) const;
  void checkCooldowns(Player& player, const Castable& spell) const;
  void startCooldowns(Player& player, const Castable& spell) const;
};

}  // namespace qn::practice
