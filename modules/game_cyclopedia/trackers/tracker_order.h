#pragma once

#include <span>

#include "engine/protocol/messages/cyclopedia.h"

namespace qn::game_cyclopedia {

struct TrackerFilter {
  const char* key;
  const char* label;  // in English
};
/// One of each group is true.
std::span<const TrackerFilter> sortMethods();
std::span<const TrackerFilter> sortDirections();

/// By remaining kills, ascending.
Record defaultTrackerFilters();
/// The key of a group takes the place of the group's others, whatever the value.
void setFilter(Record& filters, const std::string& key, bool value);
/// Equal ones, and all without a method, stay in their order.
std::vector<event::TrackedRace> sortedEntries(std::vector<event::TrackedRace> entries, const Record& filters);

}  // namespace qn::game_cyclopedia
