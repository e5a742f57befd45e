#pragma once

#include <random>

#include "practice/topics/task_board.h"

// What bounties and weekly tasks are drawn from.

namespace qn::practice {

struct TaskDraws {
  static constexpr const char* kKeptAs = "taskDraws";
  std::uint32_t count = 0;
};
DESCRIBE(TaskDraws, count)

/// The character's own, so that his tasks are the same in every run of a test.
inline std::mt19937 taskDice(Player& player) {
  return std::mt19937(player.id() * 104'729 + ++player.state<TaskDraws>().count);
}

/// Those that have a home on the map. The difficulties, 1 to 4, take ever stronger ones.
inline std::vector<std::uint16_t> racesNearTown(Game& game, const Bestiary& bestiary, int difficulty) {
  constexpr std::ptrdiff_t kEach = 14;  // enough for three bounties, whatever is unwanted, and for a week
  std::vector<std::uint16_t> races = taskRaces(bestiary);
  std::erase_if(races, [&](std::uint16_t race) {
    return !std::ranges::count(game.land().town().spawns, bestiary.kind(race)->monster->race, &MapSpawn::race);
  });
  if (std::ssize(races) <= kEach) return races;
  const auto first = races.begin() + (std::ssize(races) - kEach) * (difficulty - 1) / 3;
  return {first, first + kEach};
}

inline bool isOfRace(const Bestiary& bestiary, const MapMonster& monster, std::uint16_t race) {
  const Bestiary::Kind* kind = bestiary.kind(race);
  return kind && kind->monster == &monster;
}

}  // namespace qn::practice
