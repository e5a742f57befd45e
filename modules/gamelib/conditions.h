#pragma once

#include <span>
#include <string>

#include "engine/protocol/numbers.h"

namespace qn {

/// Something that can hold for the character, and how the client shows it. Texts are English; show them through tr.
struct Condition {
  const char* id;                       // of its icon, and in the player's own choice of what he wants to see
  std::uint64_t state = 0;              // the PlayerState by which the server tells it; 0: something else does
  Skull skull = Skull::None;            // the skull that tells it
  int cell = 0;                         // in the strip of small icons, from 1; 0: only `picture` shows it
  const char* picture = nullptr;        // for the HUD, from "/images"; none: the cell
  const char* name = nullptr;           // in lists; none: the id
  bool isInHud = true, isInBar = true;  // unless the player chooses otherwise
  bool isHidden = false;                // the HUD never offers it
  const char* barTooltip = nullptr;     // none: the tooltip
  const char* tooltip = "";

  std::string shortText() const { return barTooltip ? barTooltip : tooltip; }
  /// What holds, and below it what that means; translated.
  std::string explanation() const;
};

/// All of them, in the order in which lists show them.
std::span<const Condition> conditions();
/// The one that a state's icon shows, or none. Of several that share the state it is the last.
const Condition* conditionOf(std::uint64_t state);
/// Key of the symbol for rewards, which no state has.
inline constexpr std::uint64_t kRewardsIcon = 30;

/// What the five taints of a lair are called; the status bar lists their penalties in its place.
extern const char* const kLairTaint;

}  // namespace qn
