#pragma once

#include <string_view>

#include "rules/wheel.h"

// What the perks of each vocation are called, and what they do. All throw for what is no vocation of the wheel.
// Perks and spells keep their English names; all other texts here are keys for tr.

namespace qn::game_wheel {

struct SpecialPerk {
  std::string_view name, description;  // the description in the lines of a tooltip
  std::string_view heading = {};       // over a slice's text, where that is not the name
};
const SpecialPerk& specialPerk(Vocation vocation, wheel::Conviction kind);

struct AugmentStage {
  std::string_view amount, what;  // "+14%" and "Base Damage"; or a sentence without an amount
};
struct SpellAugment {
  std::string_view heading, spell;  // "Augmented %s" over a slice's text
  AugmentStage stages[2];
};
const SpellAugment& spellAugment(Vocation vocation, wheel::Conviction kind);

/// "Magic Skill Boost"
std::string_view skillBoostName(Vocation vocation);

struct RevelationPerk {
  std::string_view summary;  // in one line
  std::string_view details;  // "{a/b/c}" holds a value for each stage
  int height;                // of its title and summary in the selection panel
};
const RevelationPerk& revelationPerk(Vocation vocation, int domain);

}  // namespace qn::game_wheel
