#pragma once

#include "engine/protocol/messages/tasks.h"

namespace qn::game_taskboard {

/// A creature that soulseals buy a fight with. What the server leaves out is taken from its race.
struct SoulsealEntry {
  /// The list index is its place in the server's list, from 1.
  SoulsealEntry(const event::Soulseal& told, int listIndex);

  bool canFight(std::uint64_t balance) const { return !done && balance >= price; }
  /// Those that are done come last; then by name and race.
  bool standsBefore(const SoulsealEntry& other) const;
  Record row(std::uint64_t balance) const;

  int listIndex;
  std::uint16_t raceId, price;
  bool done;
  int category = 0;  // 1 harmless to 6 challenging
  std::string name, sortName;
  Value outfit;
};

/// In English; "Unknown" for any other number.
const char* soulsealCategoryLabel(int category);
/// The filter that an option's English text stands for: one more than its category, else 1 for all.
int soulsealFilterNamed(std::string_view text);

}  // namespace qn::game_taskboard
