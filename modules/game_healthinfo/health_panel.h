#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// Health and mana in the main column, below the minimap. In the full view it is moved about like any window, and a
/// button of the top bar hides it.
class HealthPanel : public Controller {
  OBJECT(HealthPanel)
 public:
  void extendedView(bool on);
  /// What the top bar's button does; nothing while there is none.
  void toggle();

 protected:
  void onInit() override;
  void onGameStart() override;

 private:
  void refresh();
};

namespace game_healthinfo {

/// Never too short to be seen, and never longer than its track.
int fillWidth(Gauge gauge, int track);

}  // namespace game_healthinfo

}  // namespace qn
