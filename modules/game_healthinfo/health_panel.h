#pragma once

#include "modules/game_mainpanel/main_column_panel.h"

namespace qn {

/// Health and mana in the main column, below the minimap.
class HealthPanel : public MainColumnPanel {
  OBJECT(HealthPanel)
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
