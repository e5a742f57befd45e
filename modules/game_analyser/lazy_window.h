#pragma once

#include "engine/base/translate.h"
#include "modules/game_mainpanel/docked_window.h"

namespace qn::game_analyser {

/// A window of the side columns that is not built before somebody opens it, or has left it open.
class LazyWindow : public Object {
  OBJECT(LazyWindow)
 public:
  struct Description {
    const char* id;      // of the window, under which its place is kept
    const char* layout;  // the last part of its path is the name of its icon too
    const char* title;   // in English
  };
  LazyWindow(Object& module, const Description& description) : module_(&module), description_(description) {}

  const Description& description() const { return description_; }
  /// Builds it, if it has to.
  MiniWindow& window();
  /// None until it is built.
  MiniWindow* builtWindow() const;
  bool isOpen() const { return builtWindow() && docked_->isOpen(); }
  void open();
  void close();
  /// At the start of a game.
  void restore();
  /// Opens it in this column.
  MiniWindow& moveTo(Widget& column, int height, bool isMinimized);

  Signal<"onOpenChange", bool> openChanged;
  Signal<"onBuild", DockedWindow&> built;

 protected:
  /// Whose styles and pictures its widgets have, whoever makes them.
  Object* module() const { return module_.get(); }

 private:
  void build();

  Weak<Object> module_;
  Description description_;
  Ref<DockedWindow> docked_;
};

/// The styles that several windows share, unless they are known already.
void importCommonStyles();

}  // namespace qn::game_analyser
