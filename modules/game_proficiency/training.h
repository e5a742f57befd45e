#pragma once

#include <map>

#include "engine/protocol/messages/proficiency.h"

namespace qn::game_proficiency {

/// The position of the chosen perk by its level; both count from 1.
using Perks = std::map<int, int>;

struct TrainingProgress {
  std::int64_t exp = 0;
  Perks perks;
};

/// What the character has learnt with each weapon, as far as the server has told it, and what is asked of the server.
class Training {
 public:
  /// No experience and no perks for a weapon that is not known.
  const TrainingProgress& of(int itemId) const;
  bool knows(int itemId) const { return cacheList_.contains(itemId); }
  const std::map<int, TrainingProgress>& all() const { return cacheList_; }

  /// One that lists no perks leaves those that are known, unless it is the answer to askToConfirm. What was asked
  /// before the last perks were applied says nothing about them.
  void take(const event::WeaponProficiencyInfo& info);
  void take(const event::WeaponProficiencyExperience& gained);

  void askAbout(int itemId);
  static void askAboutAll();
  /// They count as saved until the server says otherwise.
  void apply(int itemId, const Perks& perks);
  void askToConfirm(int itemId);

  bool hasUnusedPerk = false;

 private:
  std::map<int, TrainingProgress> cacheList_;
  struct Questions {
    std::int64_t lastTime = 0;  // by the clock
    int unanswered = 0;
    int outdated = 0;  // so many of the answers come first
    bool isConfirming = false;
  };
  std::map<int, Questions> questions_;
};

}  // namespace qn::game_proficiency
