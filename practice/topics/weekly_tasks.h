#pragma once

#include "engine/protocol/messages/tasks.h"
#include "practice/topic.h"

namespace qn::practice {

/// With it a week has nine tasks of each kind in place of six.
struct WeeklyExpansion {
  static constexpr const char* kKeptAs = "weeklyExpansion";
  bool isOwned = false;
};
DESCRIBE(WeeklyExpansion, isOwned)

/// The kill and delivery tasks of a week, which begins when a character chooses its difficulty.
class WeeklyTasks : public Topic {
 public:
  static constexpr std::int64_t kDay = 24 * 3600;
  /// The task board's clock, in seconds. A test turns it: `drive.world():passTaskDays(7)`.
  std::int64_t now() const;
  /// It holds for the running week too.
  void giveExpansion(Player& player);

 private:
  void start() override;
  void login(Player& player) override;
  void tick() override;
  void onAction(Player& player, const request::SendWeeklyTaskAction& asked);

  void beginWeek(Player& player, int difficulty);
  void addTasks(Player& player) const;
  void countKill(Player& player, const MapMonster& monster);
  /// What he carries of each; true when that has changed.
  bool countDeliveries(Player& player) const;
  void deliver(Player& player, std::size_t slot);
  void payForTask(Player& player, std::uint32_t experience);
  void send(Player& player) const;

  std::int64_t skippedDays_ = 0;
};

}  // namespace qn::practice
