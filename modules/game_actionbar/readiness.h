#pragma once

#include <map>
#include <set>

#include "modules/game_actionbar/action.h"

namespace qn::game_actionbar {

/// What the character can do right now, from the server's messages in this game. Cooldown ends are in clock time.
struct Readiness {
  std::map<int, std::int64_t> spellEnds;  // by the id of a spell or a rune's spell
  std::map<SpellGroup, std::int64_t> groupEnds;
  std::int64_t multiUseEnd = 0, passiveEnd = 0;
  bool hasPassive = false;
  std::set<int> learned;  // ids of spells
  std::map<std::uint16_t, std::string> itemNames;

  /// Cooldowns aside.
  bool playerCanUseSpell(const Spell& spell) const;
  /// When its own cooldown and those of its groups are over.
  std::int64_t endOf(const Castable& spell) const;
  /// Until when a slot shows it as cooling down.
  std::int64_t shownEndOf(const Action& action) const;

  /// The first that is ready, else the one that will be soonest, else the first of all; none when all are empty.
  const Action* findNextAvailableAction(const SubActions& actions) const;
  /// When the next of their cooldowns ends; none when none runs.
  std::optional<std::int64_t> nextEndAmong(const SubActions& actions) const;
};

/// The action's tier in a game that knows tiers, else 0.
int tierInGame(const Action& action);
/// How many of its item the character carries.
std::uint32_t carriedCount(const Action& action);
/// Whether he has none, as far as the server tells such numbers.
bool isUsedUp(const Action& action);

}  // namespace qn::game_actionbar
