#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_healthcircle/condition_settings.h"

namespace qn::game_healthcircle {

/// The list on the options page "HUD", in which the player ticks and orders the conditions. Scripts know it, and the
/// settings behind it, as ConditionsHUD.
class ConditionList : public Object {
  OBJECT(ConditionList)
 public:
  static constexpr const char* kPage = "interfaceHUD";

  explicit ConditionList(std::shared_ptr<ConditionSettings> settings);
  void destroy() override;

  /// False when there is no such page.
  bool setupHudList();
  bool isBuilt() const { return bool(list_); }
  /// -1: up, 1: down.
  void moveSelected(int delta);

 private:
  void connectPage(Widget& page);
  void addRow(const Condition& condition);
  void syncOrderFromList();
  void showTicks();
  void updateMoveButtons();

  std::shared_ptr<ConditionSettings> settings_;
  Weak<Widget> page_, list_;
  bool isShowingTicks_ = false;
};

}  // namespace qn::game_healthcircle
