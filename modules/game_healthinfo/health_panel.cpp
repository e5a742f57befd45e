/*
 * Shows the player's health and mana as numbers and bars in the main column. At the start of a
 * game it connects refresh() to both changes and calls it once for the values already there;
 * show() then sets the text and the width of either group.
 */
#include "modules/game_healthinfo/health_panel.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "modules/gamelib/amounts.h"

namespace qn {

namespace {

constexpr int kShortestFill = 2;  // whoever lives sees a little

void show(Widget& group, Gauge gauge) {
  group.find("text").setText(groupThousands(gauge.value));
  group.find("current").setWidth(game_healthinfo::fillWidth(gauge, group.find("total").width()));
}

}  // namespace

int game_healthinfo::fillWidth(Gauge gauge, int track) {
  if (gauge.maximum == 0 || gauge.value == 0) return 0;
  // Worked out in 64 bits, as the product may not fit in 32, and rounded up below. On a track of
  // 90, 1 of 1000 gives 1 pixel and is raised to 2; 300 of 100 is cut to the full 90.
  const std::int64_t share = std::int64_t{track} * std::min(gauge.value, gauge.maximum);
  return std::max(kShortestFill, static_cast<int>((share + gauge.maximum - 1) / gauge.maximum));
}

Class& HealthPanel::type() {
  static Class c = Class::of<HealthPanel>("HealthPanel", MainColumnPanel::type())
                       .property("healthManaController", [](HealthPanel& self) { return &self; });
  return c;
}

MODULE(game_healthinfo, HealthPanel, 1031)

void HealthPanel::onInit() {
  loadPanel({"healthinfo", 1, "healthMana", tr("Show health"), "/images/topbuttons/healthinfo"});
  Widget& column = *ui().parent();
  // The panel goes right below the minimap if the column has one, and otherwise stays where
  // loadPanel() put it.
  if (const Widget* minimap = column.childById("minimapWindow"))
    column.moveChild(&ui(), column.childPosition(minimap) + 1);
}

void HealthPanel::onGameStart() {
  LocalPlayer& player = needed(session().localPlayer());
  connect(phase(), player.healthChanged, [this] { refresh(); });
  connect(phase(), player.manaChanged, [this] { refresh(); });
  refresh();
}

void HealthPanel::refresh() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  show(ui().find("health"), player->values().health);
  show(ui().find("mana"), player->values().mana);
}

}  // namespace qn
