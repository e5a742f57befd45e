#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// A mini window that can adopt buttons of the toolbar. Unless its layout says `forceOpen`, it stays closed and leaves
/// them where they are.
class ButtonsWindow : public Controller {
  OBJECT(ButtonsWindow)
 public:
  void takeButtons(const std::vector<Widget*>& buttons);
  void takeButton(Widget& button, bool dontUpdateOrder = false);
  /// Sorts them by their index, and makes room for a second row.
  void updateOrder();

 protected:
  void onInit() override;

 private:
  /// What holds the buttons; none while the window is not in use.
  Widget* panel() const;
};

}  // namespace qn
