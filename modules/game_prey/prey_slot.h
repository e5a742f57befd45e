#pragma once

#include "engine/protocol/messages/prey.h"

namespace qn::game_prey {

inline constexpr int kSlots = 3;

enum BonusType : std::uint8_t {
  PREY_BONUS_DAMAGE_BOOST,
  PREY_BONUS_DAMAGE_REDUCTION,
  PREY_BONUS_XP_BONUS,
  PREY_BONUS_IMPROVED_LOOT,
  PREY_BONUS_NONE,
};
enum Action : std::uint8_t {
  PREY_ACTION_LISTREROLL,
  PREY_ACTION_BONUSREROLL,
  PREY_ACTION_MONSTERSELECTION,
  PREY_ACTION_REQUEST_ALL_MONSTERS,
  PREY_ACTION_CHANGE_FROM_ALL,
  PREY_ACTION_OPTION,
};
enum Option : std::uint8_t { PREY_OPTION_UNTOGGLE, PREY_OPTION_TOGGLE_AUTOREROLL, PREY_OPTION_TOGGLE_LOCK_PREY };

/// A creature that can be chosen.
struct Candidate {
  std::uint16_t number = 0;  // that is sent for it: its place among the offered ones, or its race
  std::string name;
  Outfit outfit;
};

/// What the server last said of one slot.
struct PreySlot {
  enum class State { Inactive, Locked, Selection, FullList, Active };

  State state = State::Inactive;
  std::vector<Candidate> candidates;
  /// Also while the full list is shown, when the old prey still counts.
  std::optional<event::PreyActive> active;
  std::uint32_t freeMinutes = 0;  // until a list reroll costs nothing
  std::uint64_t wildcards = 0;

  /// The server says "never" with a huge number.
  std::uint32_t minutesUntilFree() const { return freeMinutes > 720'000 ? 0 : freeMinutes; }
  std::uint32_t rerollPrice(std::uint32_t usual) const { return minutesUntilFree() > 0 ? usual : 0; }
};

std::vector<Candidate> offeredCandidates(const std::vector<std::string>& names, const std::vector<Outfit>& outfits);
/// Sorted by name.
std::vector<Candidate> raceCandidates(const std::vector<std::uint16_t>& raceIds);

}  // namespace qn::game_prey
