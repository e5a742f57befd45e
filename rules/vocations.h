#pragma once

#include <string_view>

#include "engine/protocol/numbers.h"

namespace qn {

/// How the servers' own files count vocations.
enum class ServerVocation : std::uint8_t {
  None,
  Sorcerer,
  Druid,
  Paladin,
  Knight,
  MasterSorcerer,
  ElderDruid,
  RoyalPaladin,
  EliteKnight,
  Monk,
  ExaltedMonk
};

/// The promoted form of a vocation, by which spells are asked for; None for none.
ServerVocation translateVocation(Vocation vocation);
/// The vocation before its promotion.
ServerVocation baseVocation(ServerVocation vocation);
/// "Elder Druid"; empty for a number that none has.
std::string_view serverVocationName(ServerVocation vocation);

}  // namespace qn
