#pragma once

#include <optional>
#include <string>

#include "engine/base/value.h"
#include "engine/protocol/records.h"

// What all parts of the board ask of the game, and how they read what scripts hand them.

namespace qn::game_taskboard {

/// The local player's; 0 without him.
std::uint64_t balanceOf(ResourceType kind);

struct RaceLook {
  std::string name;  // with capitals; "Unknown" without data
  std::optional<Outfit> outfit;
};
RaceLook lookOfRace(int raceId);

/// A number, or a text that holds one; none for all else.
std::optional<std::int64_t> wholeOf(const Value& value);
/// The same of a record's field.
std::int64_t wholeIn(const Record& record, std::string_view field, std::int64_t otherwise = 0);

}  // namespace qn::game_taskboard
