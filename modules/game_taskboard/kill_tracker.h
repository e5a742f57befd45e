#pragma once

#include "modules/game_taskboard/board_part.h"
#include "modules/game_taskboard/tracker_slots.h"

namespace qn {
class DockedWindow;
}

namespace qn::game_taskboard {

/// The window of the side columns that shows the active bounty and the week's kill tasks. The tabs fill its slots.
class KillTracker : public BoardPart {
  OBJECT(KillTracker)
 public:
  explicit KillTracker(TaskBoardController& board);
  ~KillTracker() override;

  void onGameStart() override { init(); }
  void reset() override;

  BountySlot& bounty() const { return *bounty_; }
  WeeklySlots& weekly() const { return *weekly_; }
  /// Both, as scripts find them under "Tracker".
  Value forScripts() const { return Record{{"Bounty", bounty_.get()}, {"Weekly", weekly_.get()}}; }

 private:
  /// Builds the window, unless a whole one is there.
  void init();
  void addButton();
  void terminate();

  Ref<BountySlot> bounty_ = make<BountySlot>();
  Ref<WeeklySlots> weekly_ = make<WeeklySlots>();
  Ref<DockedWindow> docked_;
  Weak<Widget> button_;
};

}  // namespace qn::game_taskboard
