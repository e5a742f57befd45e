#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_wheel/state.h"

// What the window says of gem mods, and how the player finds them.

namespace qn::game_wheel {

/// "Aug. Taunt", a mastery's kind, or what a special bonus means; in lists there is no room for "Augmented".
std::string modHeading(const Mod& mod, bool inLists = true);
/// Its tooltip in the player's language, with a placeholder for each value that is not fixed.
std::string modTemplate(const Mod& mod);
/// Its values at a tier.
std::string modEffectText(const Mod& mod, Vocation vocation, int tier);
/// The same, below its description where that is its heading.
std::string modText(const Mod& mod, Vocation vocation, int tier, bool inLists = true);
/// As it acts in this gem, with its grade: "+2% Fire Resistance (I)".
std::string gemModText(const WheelState& state, const Gem& gem, int slot);
/// Ends after "Cooldown" when more follows.
std::string shortModText(const std::string& text);

/// In its heading and its tooltip as the player reads them, without the values and in whatever case.
bool mentions(const Mod& mod, std::string_view search);

/// The workshop's filters.
inline constexpr std::array kModFilters{N_("All"),     N_("Basic Mods"), N_("Supreme Mods"), N_("In-Vessel Mods"),
                                        N_("Grade I"), N_("Grade II"),   N_("Grade III"),    N_("Grade IV")};
/// A filter of another name keeps none.
std::vector<const Mod*> listedMods(const WheelState& state, std::string_view filter, std::string_view search);

struct GemFilter {
  bool lockedOnly = false;
  std::optional<int> quality, domain;
  std::string search;
};
bool mentions(const WheelState& state, const Gem& gem, std::string_view search);
/// In the server's order.
std::vector<Gem> listedGems(const WheelState& state, const GemFilter& filter);

}  // namespace qn::game_wheel
