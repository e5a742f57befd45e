#pragma once

#include "rules/spells.h"

namespace qn::game_spelllist {

/// A spell as the window describes it.
struct SpellDetails {
  std::string name, formula, vocation, group, type, cooldown, level, mana, premium, description;
};

SpellDetails detailsOf(const Spell& spell);

}  // namespace qn::game_spelllist
