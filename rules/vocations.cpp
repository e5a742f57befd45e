#include "rules/vocations.h"

namespace qn {
namespace {

struct Career {
  Vocation played, playedPromoted;
  ServerVocation base, promoted;
  std::string_view baseName, promotedName;
};

using S = ServerVocation;
constexpr Career kCareers[] = {
    {Vocation::None, Vocation::None, S::None, S::None, "None", "None"},
    {Vocation::Sorcerer, Vocation::MasterSorcerer, S::Sorcerer, S::MasterSorcerer, "Sorcerer", "Master Sorcerer"},
    {Vocation::Druid, Vocation::ElderDruid, S::Druid, S::ElderDruid, "Druid", "Elder Druid"},
    {Vocation::Paladin, Vocation::RoyalPaladin, S::Paladin, S::RoyalPaladin, "Paladin", "Royal Paladin"},
    {Vocation::Knight, Vocation::EliteKnight, S::Knight, S::EliteKnight, "Knight", "Elite Knight"},
    {Vocation::Monk, Vocation::ExaltedMonk, S::Monk, S::ExaltedMonk, "Monk", "Exalted Monk"},
};

}  // namespace

ServerVocation translateVocation(Vocation vocation) {
  for (const Career& career : kCareers)
    if (vocation == career.played || vocation == career.playedPromoted) return career.promoted;
  return S::None;
}

ServerVocation baseVocation(ServerVocation vocation) {
  for (const Career& career : kCareers)
    if (vocation == career.promoted) return career.base;
  return vocation;
}

std::string_view serverVocationName(ServerVocation vocation) {
  for (const Career& career : kCareers) {
    if (vocation == career.base) return career.baseName;
    if (vocation == career.promoted) return career.promotedName;
  }
  return {};
}

}  // namespace qn
