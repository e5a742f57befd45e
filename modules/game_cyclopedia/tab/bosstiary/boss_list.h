#pragma once

#include <span>

#include "engine/protocol/messages/cyclopedia.h"

namespace qn::game_cyclopedia {

struct BossRecord {
  event::Boss boss;  // its tracking is what the player sees, which the server may not know yet
  std::string name;
  bool visible = true;

  bool isUnlocked() const { return boss.kills > 0; }
};

/// Named ones before "?", among them those that he has killed first, then by name.
void sortBosses(std::vector<BossRecord>& bosses);
/// An empty text finds all, any other only unlocked ones.
bool isFound(const BossRecord& record, std::string_view text);

/// A check box, and the bosses that it shows or hides.
struct BossFilter {
  const char* id;
  bool isOfCategory;
  int number;  // the category; else 0 without kills, and from 1 on one more than the levels reached

  bool concerns(const event::Boss& boss) const;
};
std::span<const BossFilter> bossFilters();

/// None for a boss that no tracker shows: untracked, never killed, or of an unknown category.
std::optional<event::TrackedRace> trackerEntry(const event::Boss& boss);

}  // namespace qn::game_cyclopedia
