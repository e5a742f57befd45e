#pragma once

#include "modules/game_mainpanel/side_window.h"
#include "modules/game_skills/experience.h"

namespace qn {

namespace game_skills {
class CharacterRows;
class CombatRows;
class SkillRow;
enum class StatGroup;
}  // namespace game_skills

/// The character's values in a window of the side columns, how fast he gains experience, and the dialog in which he
/// chooses what to train while he is away. Rows are named by their ids in the layout.
class SkillsWindow : public SideWindow {
  OBJECT(SkillsWindow)
 public:
  SkillsWindow();
  ~SkillsWindow() override;

  // The experience rates of the present character.

  /// In percent; 0 for a kind that the server has not reported.
  int getExpRating(ExperienceRate kind) const { return rates().of(kind); }
  int getBaseExpRate() const { return rates().base(); }
  /// All rates together as a factor: 1.5.
  double getTotalExpRateMultiplier() const { return rates().total() / 100; }
  Signal<"onExpRateChange"> expRateChanged;
  /// The experience per hour is measured anew from now on.
  void resetExperienceCounter();

  /// Whenever the server tells the food time, in versions that show hunger: the seconds left, and the threshold at
  /// or below which the character is hungry.
  Signal<"onHungryChange", int, int> hungryChanged;

  // Each character keeps what he has hidden.

  bool isSkillPercentBarVisible(std::string_view rowId) const;
  void toggleSkillProgressBar(std::string_view rowId);
  bool areAllSkillBarsVisible() const;
  void toggleAllSkillBars();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;

 private:
  using SkillRow = game_skills::SkillRow;
  using StatGroup = game_skills::StatGroup;

  Widget& contents() const { return window().find("contentsPanel"); }
  /// None for an id that no row has.
  SkillRow* row(std::string_view id) const;
  std::vector<SkillRow*> rowsWithBars() const;
  void setBarShown(SkillRow& row, bool on);
  bool areStatsVisible(StatGroup group) const;
  void toggleGroupVisibility(StatGroup group);
  void loadSkillsVisibilitySettings();
  void updateHeight();
  void updateHeightSoon();

  template <class... Message>
  void followStatistics();
  void followHunger();
  const game_skills::ExperienceRates& rates() const;
  void onExperienceRateChange(ExperienceRate kind, int percent);
  void checkExpSpeed();

  // skills_menu.cpp
  void showSkillsContextMenu();
  bool getSkillVisibilityState(std::string_view entryId) const;
  void onSkillsMenuAction(std::string_view entryId);

  // offline_training.cpp
  void showOfflineTrainingDialog();
  void refreshOfflineTrainingDialog();
  void hideOfflineTrainingDialog();
  void sendStartOfflineTraining(std::uint8_t skill);

  // During a game.
  Ref<game_skills::CharacterRows> character_;
  std::unique_ptr<game_skills::CombatRows> combat_;
  Weak<Widget> offlineTrainingModal_;
  bool isHeightDue_ = false;
};

}  // namespace qn
