#include "modules/game_healthinfo/health_panel.h"

#include "engine/base/translate.h"
#include "engine/toolkit/library/mini_window.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

namespace {

constexpr const char* kButton = "healthMana";  // in the top bar
constexpr int kShortestFill = 12;

void show(Widget& group, Gauge gauge) {
  group.find("text").setText(std::to_string(gauge.value));
  group.find("current").setWidth(game_healthinfo::fillWidth(gauge, group.find("total").width()));
}

}  // namespace

int game_healthinfo::fillWidth(Gauge gauge, int track) {
  if (gauge.maximum == 0) return kShortestFill;
  const std::int64_t share = std::int64_t{track} * std::min(gauge.value, gauge.maximum);
  return std::max(kShortestFill, static_cast<int>((share + gauge.maximum - 1) / gauge.maximum));
}

Class& HealthPanel::type() {
  static Class c = Class::of<HealthPanel>("HealthPanel", Controller::type())
                       .operation("extendedView", &HealthPanel::extendedView)
                       .operation("toggle", &HealthPanel::toggle);
  return c;
}

MODULE(game_healthinfo, HealthPanel, 1031)

void HealthPanel::onInit() {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to stand in");
  MiniWindowContainer& column = screen->mainRightPanel();
  loadUi("healthinfo", &column);
  if (const Widget* minimap = column.childById("minimapWindow"))
    column.moveChild(&ui(), column.childPosition(minimap) + 1);
  connect(this, screen->fullViewChanged, [this](bool isFull) { extendedView(isFull); });
}

void HealthPanel::onGameStart() {
  LocalPlayer& player = *session().localPlayer();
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

void HealthPanel::extendedView(bool on) {
  auto& window = static_cast<MiniWindow&>(ui());
  const int border = on ? 2 : 0;
  window.change(&Looks::borderWidth, {border, border, border, border});
  window.setMovesOnlyToMain(!on);
  auto* menu = loaded<TopMenu>();
  if (on) {
    if (menu)
      menu->addToggleButton(this, {kButton, tr("Show health"), "/images/topbuttons/healthinfo", [this] { toggle(); }})
          .setOn(window.isShown());
    return;
  }
  if (menu) menu->removeButton(kButton);
  MiniWindowContainer& column = loaded<GameInterface>()->mainRightPanel();
  if (window.parent() != &column) column.insertChild(std::min<std::size_t>(1, column.children().size()), &window);
  window.show();
}

void HealthPanel::toggle() {
  auto* menu = loaded<TopMenu>();
  Widget* button = menu ? menu->getButton(kButton) : nullptr;
  if (!button) return;
  ui().setVisible(!button->isOn());
  button->setOn(!button->isOn());
}

}  // namespace qn
