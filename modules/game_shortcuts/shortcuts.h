#pragma once

#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

/// On a phone, the row of icons that choose what the next tap on the map does. Elsewhere it shows nothing.
class Shortcuts : public Controller {
  OBJECT(Shortcuts)
 public:
  /// "look", "use", "attack" or "follow"; empty when none is chosen.
  std::string getShortcut() const;
  void resetShortcuts();

  /// None except on a phone.
  Widget* panel() const { return hasUi() ? &ui().find("shortcuts") : nullptr; }
  void setVisible(bool on);

 protected:
  void onInit() override;
  void onGameStart() override { setVisible(true); }
  void onGameEnd() override;

 private:
  std::vector<Ref<Widget>> icons() const;
};

}  // namespace qn
