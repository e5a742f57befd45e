#include "modules/game_cyclopedia/tab/bosstiary/boss_list.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/toolkit/library/search_field.h"
#include "rules/bosses.h"

namespace qn::game_cyclopedia {
namespace {

constexpr int kChoiceLastsMs = 5000;

constexpr BossFilter kFilters[] = {
    {"BaneCheck", true, 0},      {"ArchfoeCheck", true, 1},  {"NemesisCheck", true, 2},    {"NoKillsCheck", false, 0},
    {"FewKillsCheck", false, 1}, {"ProwessCheck", false, 2}, {"ExpertiseCheck", false, 3}, {"MasteryCheck", false, 4}};

}  // namespace

void sortBosses(std::vector<BossRecord>& bosses) {
  std::ranges::stable_sort(bosses, {}, [](const BossRecord& record) {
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
  return number == (boss.kills == 0 ? 0 : 1 + (category ? goalsReached(boss.kills, category->goals) : 0));
}

std::optional<event::TrackedRace> trackerEntry(const event::Boss& boss) {
  const BossCategory* category = bossCategory(boss.category);
  if (boss.trackingState != 1 || boss.kills == 0 || !category) return std::nullopt;
  return event::TrackedRace{boss.raceId, boss.kills, category->goals[0], category->goals[1], category->goals[2], 1};
}

void TrackingChoices::choose(std::uint16_t raceId, bool isTracked) {
  choices_[raceId] = {isTracked, clockMillis() + kChoiceLastsMs};
}

bool TrackingChoices::settle(std::uint16_t raceId, bool isReported) {
  const auto found = choices_.find(raceId);
  if (found == choices_.end()) return isReported;
  if (found->second.expiresAt > clockMillis() && found->second.checked != isReported) return found->second.checked;
  choices_.erase(found);
  return isReported;
}

std::map<std::uint16_t, bool> TrackingChoices::live() const {
  std::map<std::uint16_t, bool> live;
  for (const auto& [raceId, choice] : choices_)
    if (choice.expiresAt > clockMillis()) live[raceId] = choice.checked;
  return live;
}

}  // namespace qn::game_cyclopedia
