#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_taskboard/helpers.h"

// The slots of the kill tracker. What its window lacks, or all of it without a window, is left out.

namespace qn::game_taskboard {

class BountySlot : public Object {
  OBJECT(BountySlot)
 public:
  void setInactive();
  void onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed);

  Weak<Widget> window;

 private:
  template <bool kIsCompleted>
  void show(const std::string& name, const std::optional<Outfit>& outfit, std::int64_t kills, std::int64_t goal);
};

struct TrackedRace {
  int raceId = 0;  // 0: any
  std::string name;
  Outfit outfit;
};
DESCRIBE(TrackedRace, raceId, name, outfit)

/// They count from 1.
class WeeklySlots : public Object {
  OBJECT(WeeklySlots)
 public:
  void clearAll();
  void loadFromServerData(const Value& monsters);
  void onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed);

  Weak<Widget> window;

 private:
  Widget* slotAt(int index) const;
  void setSectionVisible(bool on);
  void setInactive(int index);
  template <bool kIsCompleted>
  void show(int index, int raceId, const std::string& name, const std::optional<Outfit>& outfit, std::int64_t kills,
            std::int64_t goal);

  std::vector<TrackedRace> slots_;
};

}  // namespace qn::game_taskboard
