#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_wheel/state.h"

// What the window says of one slice or one domain. A Value is a text, or a list of pieces and their colours.

namespace qn::game_wheel {

inline constexpr const char* kVesselTooltip =
    N_("Each level of Vessel Resonance unlocks equivalent Gem Mods in its\ndomain. If the Vessel Resonance matches the "
       "gem quality, a\ndamage and healing bonus is granted.");
inline constexpr const char* kConvictionTooltip = N_(
    "The Conviction Perk is unlocked when the maximum number of\npromotion points for this slice has been assigned.\n\n"
    "Most Conviction Perks can be found more than once within the\nWheel of Destiny. When they are unlocked, thier "
    "effect adds up.");

inline constexpr const char* kWeaponSkills = N_("Applies to sword, axe and club fighting");

/// "I" to "IV"; "0" for none.
const char* numeral(int count);
/// A slice that holds more than it can grants nothing.
bool grantsPerk(const Plan& plan, int slice);
/// "Aug. Mass Healing": as lists name it.
std::string augmentLabel(std::string_view spell);
inline bool isSpell(Conviction kind) { return kind >= Conviction::Spell1 && kind <= Conviction::Spell5; }
inline bool isSpecial(Conviction kind) { return kind <= Conviction::Special2; }

std::string dedicationBonus(const WheelState& state, int slice);
std::string dedicationTooltip(const WheelState& state, int slice);
/// The short form fits the selection panel.
Value convictionBonus(const WheelState& state, int slice, bool fullMessage);
Value convictionTooltip(const WheelState& state, int slice);
/// Both stages of an augmented spell, as the lists tell them.
List augmentTooltip(Vocation vocation, Conviction kind);

/// The title of a domain's revelation perk, and a few lines about it.
std::string revelationSummary(const WheelState& state, int domain);
/// With the values of the stage that is reached in white.
List revelationDetails(const WheelState& state, int domain);
/// "Locked", "Stage 1"
std::string stageText(int stage);

/// Where the promotion points come from.
std::string pointsTooltip(const WheelState& state);

}  // namespace qn::game_wheel
