/*
 * Takes over toolbar buttons into a mini window in the right panel and keeps them in order.
 * Whether it does so hangs on panel(): while that gives null, the window is closed at the start
 * and the other methods leave the buttons alone. Adding a button makes the toolbar reload its
 * panel sizes, and updateOrder then sorts what the panel holds.
 */
#include "modules/game_buttons/buttons_window.h"

#include "engine/toolkit/library/mini_window.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_mainpanel/button_order.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

namespace {
constexpr int kButtonsInRow = 6, kRowHeight = 22, kHeightOfOneRow = 30;
}

Class& ButtonsWindow::type() {
  static Class c = Class::of<ButtonsWindow>("ButtonsWindow", Controller::type())
                       .property("buttonsWindow", &Controller::ui)
                       .operation("takeButtons", &ButtonsWindow::takeButtons)
                       .operation("takeButton", &ButtonsWindow::takeButton)
                       .operation("updateOrder", &ButtonsWindow::updateOrder);
  return c;
}

MODULE(game_buttons, ButtonsWindow, 1005)

void ButtonsWindow::onInit() {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to stand in");
  auto& window = dynamic_cast<MiniWindow&>(loadUi("buttons", &screen->rootPanel().find("gameRightPanel")));
  window.find("miniwindowTitle").setText(tr("Buttons"));
  window.disableResize();
  window.setup();
  if (!panel()) window.close(true);
}

Widget* ButtonsWindow::panel() const {
  return hasUi() && ui().field("forceOpen").isTrue() ? ui().descendantById("buttons") : nullptr;
}

void ButtonsWindow::takeButtons(const std::vector<Widget*>& buttons) {
  // Sorting once after the loop spares a sort for each button; null pointers are skipped.
  for (Widget* button : buttons)
    if (button) takeButton(*button, true);
  updateOrder();
}

void ButtonsWindow::takeButton(Widget& button, bool dontUpdateOrder) {
  if (!panel()) return;
  panel()->addChild(&button);
  if (auto* toolbar = loaded<Toolbar>()) toolbar->reloadMainPanelSizes();
  if (!dontUpdateOrder) updateOrder();
}

void ButtonsWindow::updateOrder() {
  if (!panel()) return;
  std::vector<Widget*> buttons;
  for (const Ref<Widget>& button : panel()->children()) buttons.push_back(button.get());
  panel()->reorderChildren(game_mainpanel::sortedByIndex(buttons));
  // Hidden buttons are not counted, so six shown ones still fit one row. With seven, a panel lower
  // than 30 makes the window 22 higher; once the panel has 30 or more, further calls add nothing.
  if (std::ranges::count_if(buttons, &Widget::isShown) <= kButtonsInRow) return;
  if (panel()->height() < kHeightOfOneRow) ui().setHeight(ui().height() + kRowHeight);
}

}  // namespace qn
