#pragma once

#include "modules/game_actionbar/slot_button.h"

namespace qn::game_actionbar {

/// One bar: fifty slots, of which it shows as many as it has room for, and the arrows that scroll them.
class ActionBar {
 public:
  static constexpr int kPitch = 36;  // from one slot to the next, and from one bar to the next

  /// Hidden, in the panel of its side.
  ActionBar(int number, Widget& panel, const std::shared_ptr<const Readiness>& readiness);
  ActionBar(const ActionBar&) = delete;
  ~ActionBar() { widget_->destroy(); }

  Widget& widget() const { return *widget_; }
  const std::vector<Ref<SlotButton>>& slots() const { return slots_; }

  /// As the one at this position among the shown bars of its side, from 0; none hides it.
  void place(std::optional<int> position);
  void updateVisibleWidgets();
  /// As the arrow of this id does: "prev", "next", "first" or "last".
  void scroll(std::string_view direction);

 private:
  bool isVertical_;
  Ref<Widget> widget_, strip_;
  std::vector<Ref<SlotButton>> slots_;
  int first_ = 1;  // the number of the first slot in sight
};

}  // namespace qn::game_actionbar
