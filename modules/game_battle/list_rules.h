#pragma once

#include <bitset>

#include "engine/game/creature.h"

// Who is in a battle list, and in which order.

namespace qn::game_battle {

enum class SortType { Age, Distance, Health, Name };

struct Sort {
  SortType type = SortType::Name;
  bool isDescending = false;
  bool operator==(const Sort&) const = default;
};

/// The settings keep a list's order as one of these flags; the first holds for a new list.
struct SortFlag {
  const char* name;
  Sort sort;
};
inline constexpr SortFlag kSortFlags[] = {
    {"sortAscByDisplayTime", {SortType::Age, false}},   {"sortDescByDisplayTime", {SortType::Age, true}},
    {"sortAscByDistance", {SortType::Distance, false}}, {"sortDescByDistance", {SortType::Distance, true}},
    {"sortAscByHitPoints", {SortType::Health, false}},  {"sortDescByHitPoints", {SortType::Health, true}},
    {"sortAscByName", {SortType::Name, false}},         {"sortDescByName", {SortType::Name, true}},
};

/// What a creature is sorted by.
struct SortKeys {
  std::uint32_t id = 0;
  std::string name;  // in lower case
  int healthPercent = 0, distance = 0;
  std::uint64_t age = 0;  // higher for those that came later
};

/// In ascending order; among equals, the lower id comes first.
bool ranksBefore(const SortKeys& a, const SortKeys& b, SortType type);

/// The squares that lie between two, along x and along y together: 0 for neighbours. Floors do not count.
int distanceBetween(const Position& a, const Position& b);

struct HideFilter {
  const char* id;  // of its button, and in the settings
  bool (*hides)(const Creature& creature, const Creature& character);
};
inline constexpr std::size_t kHideFilterCount = 12;
extern const HideFilter kHideFilters[kHideFilterCount];
/// Which of them are in force.
using HiddenKinds = std::bitset<kHideFilterCount>;

/// Whether it belongs in a list of this character.
bool fitsFilters(const Creature& creature, const Creature& character, HiddenKinds hidden);

/// Whether the keys for the next target pass over it: a friend, or somebody whom the server protects from him.
bool isSpared(const Creature& creature);

}  // namespace qn::game_battle
