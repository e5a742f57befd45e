#pragma once

#include "engine/base/geometry.h"
#include "engine/protocol/messages/character.h"

// The lines of the pages on offence, defence and the rest, apart from any widget.

namespace qn::game_cyclopedia {

inline constexpr Color kRaisedStat{0x44, 0xad, 0x25}, kLoweredStat{0xff, 0x99, 0x00};

struct StatRow {
  enum class Kind {
    Main,  // the name at the left, the value at the right; a header has no value
    Sub    // a share of the main row above it
  };
  Kind kind;
  std::string name, value;
  std::optional<CombatElement> element = {};  // its icon follows the value
  std::optional<Color> color = {};
};

struct StatColumns {
  std::vector<StatRow> left, right;
};

StatColumns offenceRows(const event::CyclopediaCharacterOffenceStats& stats);
StatColumns defenceRows(const event::CyclopediaCharacterDefenceStats& stats);
StatColumns miscRows(const event::CyclopediaCharacterMiscStats& stats);

/// 0.05 gives "+ 5%".
std::string percentText(double fraction);
/// "+10% Base Damage"
std::string augmentText(const event::Augment& augment);

}  // namespace qn::game_cyclopedia
