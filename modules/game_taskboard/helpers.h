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
/// In a weekly task, race 0 stands for any.
RaceLook lookOfWeeklyRace(int raceId);

/// A number, or a text that holds one; none for all else.
std::optional<std::int64_t> wholeOf(const Value& value);
/// The same of a record's field.
std::int64_t wholeIn(const Record& record, std::string_view field, std::int64_t otherwise = 0);
/// Those of a list or a script's table: none for anything else, and an empty one for an entry that is no record.
std::vector<Record> recordsOf(const Value& list);

/// Entries that a template shows. They are made into a value once after each change, and only when somebody looks.
template <class Entry>
class ShownList {
 public:
  std::vector<Entry>& change() {
    value_ = {};
    return entries_;
  }
  const std::vector<Entry>& entries() const { return entries_; }
  const Value& asValue() const {
    if (value_.isNone()) value_ = toValue(entries_);
    return value_;
  }

 private:
  std::vector<Entry> entries_;
  mutable Value value_;
};

}  // namespace qn::game_taskboard
