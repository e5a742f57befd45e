/*
 * Gives a module one docked window and passes its opening and closing on to onOpen and onClose.
 * The window is loaded as the module's own ui() first and then handed to the docked window, which
 * adds button, key and restoring. The other calls go through docked(), which throws until that has
 * happened.
 */
#include "modules/game_mainpanel/side_window.h"

namespace qn {

Class& SideWindow::type() {
  static Class c = Class::of<SideWindow>("SideWindow", Controller::type())
                       .operation("isOpen", &SideWindow::isOpen)
                       .operation("open", &SideWindow::open)
                       .operation("close", &SideWindow::close)
                       .operation("toggle", &SideWindow::toggle);
  return c;
}

MiniWindow& SideWindow::loadWindow(const DockedWindow::Description& description) {
  // A second call would replace the window that is already wired up.
  if (docked_) throw std::logic_error(name() + " has loaded its window already");
  auto* loaded = dynamic_cast<MiniWindow*>(&loadUi(description.layout, nullptr));
  if (!loaded) throw std::logic_error(description.layout + " is no MiniWindow");
  docked_ = DockedWindow::create(this, description, *loaded);
  connect(this, docked_->openChanged, [this](bool isOpen) { isOpen ? onOpen() : onClose(); });
  return window();
}

DockedWindow& SideWindow::docked() const {
  if (!docked_) throw std::logic_error(name() + " has not loaded its window");
  return *docked_;
}

}  // namespace qn
