#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_wheel/perk_lists.h"

namespace qn::game_wheel {

/// The rows of a panel that scrolls. Only those that are different from the last time are touched.
class PerkList {
 public:
  explicit PerkList(Widget& panel);
  void show(PerkRows rows);

 private:
  Ref<Widget> content_, bar_;
  std::string rowStyle_;
  PerkRows shown_;
};

/// Right of the wheel: the four panels of perks, or the summary in their place.
class PerkPanels {
 public:
  explicit PerkPanels(Widget& menu);
  void show(const WheelState& state, bool asSummary);

 private:
  void showRevelations(const WheelState& state);

  Ref<Widget> dedications_, convictions_, vessels_, revelations_, summary_;
  PerkList convictionList_, vesselList_, summaryList_;
};

}  // namespace qn::game_wheel
