/*
 * Sorts, searches and filters boss records for the list, and turns a tracked boss into an entry
 * for the tracker.
 */
#include "modules/game_cyclopedia/tab/bosstiary/boss_list.h"

#include "engine/base/text.h"
#include "engine/toolkit/library/search_field.h"
#include "rules/bosses.h"

namespace qn::game_cyclopedia {
namespace {

constexpr BossFilter kFilters[] = {
    {"BaneCheck", true, 0},      {"ArchfoeCheck", true, 1},  {"NemesisCheck", true, 2},    {"NoKillsCheck", false, 0},
    {"FewKillsCheck", false, 1}, {"ProwessCheck", false, 2}, {"ExpertiseCheck", false, 3}, {"MasteryCheck", false, 4}};

}  // namespace

void sortBosses(std::vector<BossRecord>& bosses) {
  std::ranges::stable_sort(bosses, {}, [](const BossRecord& record) {
    // False sorts before true, so named and unlocked bosses lead.
    return std::tuple(record.name == "?", !record.isUnlocked(), std::string_view(record.name));
  });
}

bool isFound(const BossRecord& record, std::string_view text) {
  return trim(text).empty() || (record.isUnlocked() && matchesSearch(record.name, text));
}

std::span<const BossFilter> bossFilters() { return kFilters; }

bool BossFilter::concerns(const event::Boss& boss) const {
  if (isOfCategory) return boss.category == number;
  const BossCategory* category = bossCategory(boss.category);
  // With kills the level is one more than the goals reached: two goals give 3, the number of
  // ExpertiseCheck. An unknown category counts as no goal reached.
  return number == (boss.kills == 0 ? 0 : 1 + (category ? goalsReached(boss.kills, category->goals) : 0));
}

std::optional<event::TrackedRace> trackerEntry(const event::Boss& boss) {
  const BossCategory* category = bossCategory(boss.category);
  // The category is needed for the three goals, so without it there is no entry.
  if (boss.trackingState != 1 || boss.kills == 0 || !category) return std::nullopt;
  return event::TrackedRace{boss.raceId, boss.kills, category->goals[0], category->goals[1], category->goals[2], 1};
}

}  // namespace qn::game_cyclopedia
