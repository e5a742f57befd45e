#pragma once

#include "rules/spells.h"

namespace qn::game_spelllist {

/// What the player wants to see. What is not set lets every spell pass.
struct SpellFilter {
  std::optional<int> level;                   // his own: no spell above it
  std::optional<ServerVocation> ownVocation;  // exactly this one
  std::optional<ServerVocation> vocation;     // with or without its promotion
  std::optional<SpellGroup> group;
  std::optional<bool> premium;

  bool passes(const Spell& spell) const;
};

/// By name.
std::vector<const Spell*> listedSpells(const SpellProfile& profile, const SpellFilter& filter);

}  // namespace qn::game_spelllist
