#pragma once

#include <string_view>

#include "rules/wheel.h"

// What the perks of each vocation are called, and what they do. All throw for what is no vocation of the wheel.

namespace qn::game_wheel {

struct SpecialPerk {
  std::string_view name, description;  // the description in the lines of a tooltip
  std::string_view heading = {};       // over a slice's text, where that is not the name
};
const SpecialPerk& specialPerk(Vocation vocation, wheel::Conviction kind);

struct SpellAugment {
  std::string_view heading, label;  // over a slice's text; in lists
  std::string_view stages[2];
};
const SpellAugment& spellAugment(Vocation vocation, wheel::Conviction kind);

/// "Magic Skill Boost"
std::string_view skillBoostName(Vocation vocation);

struct RevelationPerk {
  std::string_view summary;
  std::string_view details;  // "{a/b/c}" holds a value for each stage
  int height;                // of its title and summary in the selection panel
};
const RevelationPerk& revelationPerk(Vocation vocation, int domain);

}  // namespace qn::game_wheel
