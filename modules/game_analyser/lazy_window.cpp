/*
 * Builds a side window on first use, and again once its widget has been destroyed. What needs the
 * window goes through window(), which calls build() when builtWindow() finds none; close() leaves
 * an unbuilt window alone. restore() builds one that was left open, and build() then puts it back
 * in its saved place.
 */
#include "modules/game_analyser/lazy_window.h"

#include "engine/game/session.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/saved_windows.h"

namespace qn::game_analyser {

Class& LazyWindow::type() {
  // Reading this property builds the window too.
  static Class c = Class::of<LazyWindow>("AnalyserWindow", Object::type()).property("window", [](LazyWindow& self) {
    return &self.window();
  });
  return c;
}

void importCommonStyles() {
  LayoutLoader& loader = LayoutLoader::the();
  if (loader.styleClass("AnalyserCaption").empty()) loader.importStyle("styles/common");
}

// The holder can outlast its widget, so both are checked.
MiniWindow* LazyWindow::builtWindow() const {
  return docked_ && !docked_->window().isDestroyed() ? &docked_->window() : nullptr;
}

MiniWindow& LazyWindow::window() {
  if (!builtWindow()) build();
  return docked_->window();
}

void LazyWindow::build() {
  const CodeOwnerScope own(&needed(module()));
  importCommonStyles();
  const std::string layout = description_.layout;
  const Ref<MiniWindow> window = loadLayout<MiniWindow>(layout, nullptr);
  window->setId(description_.id);
  window->find("miniwindowTitle").setText(tr(description_.title));
  // The picture is named by what follows the last slash: "a/b/hunt" gives "images/hunt". A path
  // without a slash is taken whole, since npos + 1 is 0.
  window->find("miniwindowIcon")
      .change(&ComputedStyle::image, Image::load("images/" + layout.substr(layout.rfind('/') + 1)));
  // Left over when only the widget was destroyed.
  if (docked_) docked_->destroy();
  docked_ = DockedWindow::create(this, {}, *window);
  connect(this, docked_->openChanged, [this](bool isOpen) { openChanged(isOpen); });
  built(*docked_);
  // At once, or opening it would choose another place than the one that it had.
  if (!window->saved("parentId").isNone()) window->setupOnStart();
}

void LazyWindow::open() {
  if (!session().isOnline()) return;
  window();
  docked_->open();
}

void LazyWindow::close() {
  if (builtWindow()) docked_->close();
}

void LazyWindow::restore() {
  // Only a saved false counts as left open; without a saved flag nothing is built.
  const Value isClosed = SavedWindows::the().entry(description_.id).get("closed");
  if (isClosed.isFlag() && !isClosed.flag()) window();
}

MiniWindow& LazyWindow::moveTo(Widget& column, int height, bool isMinimized) {
  MiniWindow& moved = window();
  moved.open();
  moved.setParent(&column);
  moved.maximize();
  moved.setHeight(height);
  // Last, so that the height is set while the window is maximized.
  if (isMinimized) moved.minimize();
  return moved;
}

}  // namespace qn::game_analyser
