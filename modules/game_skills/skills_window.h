#pragma once

#include "modules/game_mainpanel/side_window.h"
#include "modules/game_skills/experience.h"

namespace qn {

/// The character's values in a window of the side columns, and how fast he gains experience.
class SkillsWindow : public SideWindow {
  OBJECT(SkillsWindow)
 public:
  // The experience rates of the present character.

  /// In percent; 0 for a kind that the server has not reported.
  int getExpRating(ExperienceRate kind) const { return rates_.of(kind); }
  int getBaseExpRate() const { return rates_.base(); }
  /// All rates together as a factor: 1.5.
  double getTotalExpRateMultiplier() const { return rates_.total() / 100; }
  Signal<"onExpRateChange"> expRateChanged;

  /// Whenever the server tells the food time, in versions that show hunger: the seconds left, and the threshold at
  /// or below which the character is hungry.
  Signal<"onHungryChange", int, int> hungryChanged;

 protected:
  void onGameStart() override;
  void onGameEnd() override { rates_ = {}; }

 private:
  game_skills::ExperienceRates rates_;
};

}  // namespace qn
