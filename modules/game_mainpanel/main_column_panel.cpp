/*
 * Lets a panel live in two places: at a fixed place in the main column, or free over the map
 * during the full view. The game screen's signal drives the change, and the panel's button in the
 * top bar exists as long as the full view lasts. Whether the panel is hidden over the map is saved
 * under the window's id, and is read again when the next full view begins.
 */
#include "modules/game_mainpanel/main_column_panel.h"

#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/saved_windows.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

namespace {
constexpr const char* kHiddenOverMap = "hiddenOverMap";
}

Class& MainColumnPanel::type() {
  static Class c = Class::of<MainColumnPanel>("MainColumnPanel", Controller::type())
                       .operation("extendedView", &MainColumnPanel::extendedView)
                       .operation("toggle", &MainColumnPanel::toggle);
  return c;
}

void MainColumnPanel::loadPanel(Description description) {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to stand in");
  described_ = std::move(description);
  loadUi(described_.layout, &screen->mainRightPanel());
  connect(this, screen->fullViewChanged, [this](bool isFull) { extendedView(isFull); });
  // The signal tells of changes, so a full view that is on already has to be applied here.
  if (screen->isFullView()) extendedView(true);
}

void MainColumnPanel::extendedView(bool isFull) {
  auto& window = static_cast<MiniWindow&>(ui());
  const int border = isFull ? 2 : 0;
  window.change(&ComputedStyle::borderWidth, {border, border, border, border});
  window.setMovesOnlyToMain(!isFull);
  auto* menu = loaded<TopMenu>();
  if (isFull) {
    // Before the button is made, which takes its state from the window.
    if (SavedWindows::the().entry(window.id()).get(kHiddenOverMap).isTrue()) window.hide();
    if (menu)
      menu->addToggleButton(this, {described_.buttonId, described_.tooltip, described_.icon, [this] { toggle(); }})
          .setOn(window.isShown());
    return;
  }
  if (menu) menu->removeButton(described_.buttonId);
  MiniWindowContainer& column = needed(loaded<GameInterface>()).mainRightPanel();
  // The column may hold fewer panels than the place asks for: place 2 among one child becomes 1. A
  // panel that never left is not moved.
  if (window.parent() != &column) column.insertChild(std::min(described_.place, column.children().size()), &window);
  if (!isShownElsewhere()) window.show();
}

void MainColumnPanel::toggle() {
  auto* menu = loaded<TopMenu>();
  Widget* button = menu ? menu->getButton(described_.buttonId) : nullptr;
  if (!button) return;
  // The button's state leads, and window and saved value follow it.
  const bool isShown = !button->isOn();
  ui().setVisible(isShown);
  button->setOn(isShown);
  SavedWindows::the().merge(ui().id(), {{kHiddenOverMap, !isShown}});
}

}  // namespace qn
