/*
 * Links the vocation that a player has to the server's vocations, their unpromoted forms and their
 * names, all by searching one small table.
 */
#include "rules/vocations.h"

#include "engine/base/translation_marker.h"

namespace qn {
namespace {

struct Career {
  Vocation played, playedPromoted;
  ServerVocation base, promoted;
  std::string_view baseName, promotedName;
};

using S = ServerVocation;
constexpr Career kCareers[] = {
    {Vocation::None, Vocation::None, S::None, S::None, N_("None"), N_("None")},
    {Vocation::Sorcerer, Vocation::MasterSorcerer, S::Sorcerer, S::MasterSorcerer, N_("Sorcerer"),
     N_("Master Sorcerer")},
    {Vocation::Druid, Vocation::ElderDruid, S::Druid, S::ElderDruid, N_("Druid"), N_("Elder Druid")},
    {Vocation::Paladin, Vocation::RoyalPaladin, S::Paladin, S::RoyalPaladin, N_("Paladin"), N_("Royal Paladin")},
    {Vocation::Knight, Vocation::EliteKnight, S::Knight, S::EliteKnight, N_("Knight"), N_("Elite Knight")},
    {Vocation::Monk, Vocation::ExaltedMonk, S::Monk, S::ExaltedMonk, N_("Monk"), N_("Exalted Monk")},
};

}  // namespace

// Gives the promoted vocation even for an unpromoted player, which works with spells because their
// lists hold both forms.
ServerVocation translateVocation(Vocation vocation) {
  for (const Career& career : kCareers)
    if (vocation == career.played || vocation == career.playedPromoted) return career.promoted;
  return S::None;
}

// Only promoted values are looked up; a base vocation falls through and is returned unchanged.
ServerVocation baseVocation(ServerVocation vocation) {
  for (const Career& career : kCareers)
    if (vocation == career.promoted) return career.base;
  return vocation;
}

// An unknown number gives an empty name, whereas None has a name of its own.
std::string_view serverVocationName(ServerVocation vocation) {
  for (const Career& career : kCareers) {
    if (vocation == career.base) return career.baseName;
    if (vocation == career.promoted) return career.promotedName;
  }
  return {};
}

}  // namespace qn
