#pragma once

#include "modules/game_mainpanel/docked_window.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// A module that is one window of the side columns. Its toolbar button, its key, its place and what each character made
/// of it are looked after:
///
///     void onInit() override {
///       loadWindow({.layout = "skills", .buttonId = "skillsButton", .tooltip = tr("Skills"),
///                   .icon = "/images/options/button_skills", .index = 1,
///                   .keyName = "Show/hide skills windows", .key = "Alt+S"});
///       addTitleButton(TitleButton::Menu, [this](Point at) { showMenu(at); });
///     }
///     void onOpen() override { refresh(); }
///
/// When onGameStart runs, the window stands as the character left it; when onGameEnd runs, it has been closed.
class SideWindow : public Controller {
  OBJECT(SideWindow)
 public:
  bool isOpen() const { return docked_ && docked_->isOpen(); }
  void open() { docked().open(); }
  void close() { docked().close(); }
  void toggle() { docked().toggle(); }

 protected:
  using TitleButton = DockedWindow::TitleButton;

  /// Once, in onInit. The window is also ui().
  MiniWindow& loadWindow(const DockedWindow::Description& description);
  MiniWindow& window() const { return docked().window(); }
  /// In the toolbar, or none.
  Widget* button() const { return docked().button(); }
  Widget& addTitleButton(TitleButton which, std::function<void(Point)> action) {
    return docked().addTitleButton(which, std::move(action));
  }

  // Whatever has opened or closed it, the start and the end of a game too.

  virtual void onOpen() {}
  virtual void onClose() {}

 private:
  DockedWindow& docked() const;

  Ref<DockedWindow> docked_;
};

}  // namespace qn
