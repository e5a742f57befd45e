#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_rewardwall/explanations.h"

namespace qn::game_rewardwall {

/// Draws what the server has said into the wall's window, and explains what the pointer rests on. It ends with the
/// window.
class WallView : public Object {
 public:
  explicit WallView(Widget& window);

  void showRewards(const event::DailyReward& rewards);
  /// Starts the countdowns.
  void showState(const event::OpenRewardWall& state);
  /// Whether today's reward is claimed, and what a missed day would cost.
  void showCollectionState();
  void showPremium();
  void stopCountdowns();

  void showHistory(const event::RewardHistory& history);
  bool isHistoryShown() const;
  void setHistoryShown(bool on);

  /// Says what a bonus, a day, its box or one of the player's figures stands for, while the pointer rests on it.
  void explain(const Widget& widget, bool isHovered);

  /// What a click on this day's button would claim; none unless it can be collected.
  const DayReward* collectable(const Widget& button) const;

  /// The wait for the next reward has run out.
  std::function<void()> onDayOver;

 private:
  /// The widget of this name and number.
  Widget& numbered(const char* name, int number) const;
  void showDay(int day, const event::OpenRewardWall& state);
  void showStreak(const event::OpenRewardWall& state);
  void countDown(Widget& overlay, std::uint32_t value, const std::function<void()>& atEnd);

  void connectHovers();
  void describe(const Value& text);
  void explainDay(int day);

  Widget& window_;
  std::vector<event::StreakBonus> bonuses_;
  std::array<DayReward, kDays> days_;
  int streak_ = 0;
  std::optional<int> currentDay_;  // from 1, as the widgets count
  bool isClaimable_ = false;
  std::vector<Ref<Event>> countdowns_;
};

}  // namespace qn::game_rewardwall
