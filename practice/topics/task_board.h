#pragma once

#include "practice/topics/bestiary.h"

// What the topics of the task board share. Money keeps its balances: BountyPoints, TaskHunting and Soulseals.

namespace qn::practice {

/// She has points, seals and a running week.
constexpr const char* kSeasonedHunter = "Linnet";

inline bool hasTaskBoard(const Player& player) { return player.dialect().version >= 1512; }

/// The races that tasks ask for, from the weakest to the strongest: all that are worth experience, but no bosses.
inline std::vector<std::uint16_t> taskRaces(const Bestiary& bestiary) {
  std::vector<std::uint16_t> races;
  for (const Bestiary::Kind& kind : bestiary.kinds())
    if (kind.monster->experience > 0 && !kind.lore().boss) races.push_back(kind.id);
  std::ranges::stable_sort(races, {}, [&](std::uint16_t race) { return bestiary.kind(race)->monster->experience; });
  return races;
}

/// An open slot of a character's wishes; 0 is an empty cell.
struct BountyWish {
  std::uint16_t preferred = 0, unwanted = 0;
};
DESCRIBE(BountyWish, preferred, unwanted)

/// New bounties never ask for an unwanted race, and more often for a preferred one.
struct BountyWishes {
  static constexpr const char* kKeptAs = "bountyWishes";
  std::vector<BountyWish> slots = {BountyWish()};

  bool prefers(std::uint16_t race) const { return std::ranges::count(slots, race, &BountyWish::preferred) > 0; }
  bool shuns(std::uint16_t race) const { return std::ranges::count(slots, race, &BountyWish::unwanted) > 0; }
};
DESCRIBE(BountyWishes, slots)

}  // namespace qn::practice
