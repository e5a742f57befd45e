#pragma once

#include "engine/game/local_player.h"
#include "engine/toolkit/widget.h"
#include "modules/game_healthcircle/condition_settings.h"

namespace qn::game_healthcircle {

bool isConditionActive(const LocalPlayer& player, const Condition& condition, std::uint64_t states);
void showPicture(Widget& icon, const Condition& condition);

/// The icons beside the health arc: the first conditions, in the player's order, that hold and that he wants to see.
/// They grow in and shrink out. Scripts know it as StatusIconBar.
class StatusIconBar : public Object {
  OBJECT(StatusIconBar)
 public:
  StatusIconBar(Widget& parent, std::shared_ptr<const ConditionSettings> settings);
  void destroy() override;

  void refreshIcons();
  /// At once.
  void clearAll();

 private:
  struct Icon {
    Ref<Widget> widget;
    Ref<Event> nextStep;
    int height = 0;
    bool isLeaving = false;
  };

  std::vector<const Condition*> select(const LocalPlayer& player) const;
  void add(const Condition& condition);
  /// The icon as it is after this many milliseconds of growing, and on from there.
  void grow(const Condition& condition, int elapsed);
  /// The same with this many milliseconds of shrinking left.
  void shrink(const Condition& condition, int left);
  void showStep(Icon& icon, int height, double opacity);
  const Condition* shownBy(const Widget* widget) const;
  /// The icons let the mouse through, so their tooltips have to be shown from here.
  void explainPointedIcon();

  std::shared_ptr<const ConditionSettings> settings_;
  Ref<Widget> panel_;
  std::map<const Condition*, Icon> icons_;  // those that are leaving too
  std::vector<const Condition*> selected_;
  const Condition* explained_ = nullptr;
  int fullHeight_ = 0;
};

}  // namespace qn::game_healthcircle
