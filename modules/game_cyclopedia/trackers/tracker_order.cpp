/*
 * Keeps the trackers' sort settings and puts their entries in order. The settings are a record of
 * flags in two groups, method and direction; setFilter keeps one flag of a group true, and
 * sortedEntries reads them to choose a key and a direction.
 */
#include "modules/game_cyclopedia/trackers/tracker_order.h"

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "modules/game_cyclopedia/races.h"

namespace qn::game_cyclopedia {
namespace {

using event::TrackedRace;

// The keys are stored in the settings and compared by spelling in sortedEntries, so they must stay
// exactly as they are. The tracker menu falls back to the last entry.
constexpr TrackerFilter kMethods[] = {{"sortByName", N_("Sort by name")},
                                      {"ShortByPercentage", N_("Sort by completion percentage")},
                                      {"sortByKills", N_("Sort by remaining kills")}};
// The tracker menu picks from this by a bool, so ascending must stay first and descending second.
constexpr TrackerFilter kDirections[] = {{"sortByAscending", N_("Sort ascending")},
                                         {"sortByDescending", N_("Sort descending")}};

/// Each entry's key is worked out once.
template <class KeyOf>
void sortBy(std::vector<TrackedRace>& entries, bool isDescending, KeyOf keyOf) {
  std::vector<std::pair<decltype(keyOf(TrackedRace())), TrackedRace>> keyed;
  for (const TrackedRace& entry : entries) keyed.emplace_back(keyOf(entry), entry);
  // Descending swaps the operands and does not reverse the result, so equal entries keep their
  // order in both directions.
  std::ranges::stable_sort(
      keyed, [=](const auto& a, const auto& b) { return isDescending ? b.first < a.first : a.first < b.first; });
  for (std::size_t i = 0; i < keyed.size(); ++i) entries[i] = keyed[i].second;
}

}  // namespace

std::span<const TrackerFilter> sortMethods() { return kMethods; }
std::span<const TrackerFilter> sortDirections() { return kDirections; }

Record defaultTrackerFilters() {
  Record filters;
  setFilter(filters, "sortByKills", true);
  setFilter(filters, "sortByAscending", true);
  return filters;
}

void setFilter(Record& filters, const std::string& key, bool value) {
  filters.set(key, value);
  // Runs after the plain set and overrides it: setting "sortByKills" to false still leaves it true
  // and the other methods false. A key of neither group just keeps its value.
  for (const auto group : {sortMethods(), sortDirections()})
    if (std::ranges::count(group, key, &TrackerFilter::key))
      for (const TrackerFilter& filter : group) filters.set(filter.key, filter.key == key);
}

std::vector<TrackedRace> sortedEntries(std::vector<TrackedRace> entries, const Record& filters) {
  const bool isDescending = filters.get("sortByDescending").isTrue();
  // The first true method wins, in the order name, percentage, kills. A goal of 0 counts as 0
  // percent and avoids a division by zero; 250 kills of 1000 give 0.25. Remaining kills may be
  // negative: 1200 of 1000 give -200, which sorts before 0.
  if (filters.get("sortByName").isTrue())
    sortBy(entries, isDescending, [](const TrackedRace& race) { return toLower(raceName(race.raceId)); });
  else if (filters.get("ShortByPercentage").isTrue())
    sortBy(entries, isDescending,
           [](const TrackedRace& race) { return race.finalGoal ? double(race.kills) / race.finalGoal : 0; });
  else if (filters.get("sortByKills").isTrue())
    sortBy(entries, isDescending, [](const TrackedRace& race) { return std::int64_t{race.finalGoal} - race.kills; });
  return entries;
}

}  // namespace qn::game_cyclopedia
