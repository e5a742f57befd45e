#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// A module that is one panel of the main column, like the minimap. While the map of the game fills the screen, the
/// panel is moved about like any window, and a button of the top bar hides it. Each character finds it hidden again.
class MainColumnPanel : public Controller {
  OBJECT(MainColumnPanel)
 public:
  /// Out of the column for the full view, or back into it.
  void extendedView(bool isFull);
  /// What the top bar's button does; nothing while there is none.
  void toggle();

 protected:
  struct Description {
    std::string layout;  // its main widget is a MiniWindow
    std::size_t place;   // to which it returns, from the column's top
    std::string buttonId, tooltip, icon;
  };

  /// Once, in onInit. The panel is ui(). Throws without a game screen.
  void loadPanel(Description description);
  /// While it is, the end of the full view leaves the panel hidden.
  virtual bool isShownElsewhere() const { return false; }

 private:
  Description described_;
};

}  // namespace qn
