#pragma once

#include <functional>

#include "modules/game_joystick/touch.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// On a phone, the pad that walks the character while a finger holds it. Elsewhere it shows nothing.
class Joystick : public Controller {
  OBJECT(Joystick)
 public:
  /// It gets the direction again and again while the pad is held; the flag is set from the press to the release.
  using Listener = std::function<void(Direction, bool isFirstStep)>;
  /// There is one: it takes the place of the last.
  void setListener(Listener listener) { listener_ = std::move(listener); }

  /// The pad; none except on a phone.
  Widget* panel() const { return hasUi() ? &ui().find("keypad") : nullptr; }
  void setVisible(bool on);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;

 private:
  void touchAt(Point point);
  void steer();
  void letGo();
  void placeKnob(Point offset);

  game_joystick::Touch touch_;
  Ref<Event> repeat_;
  Listener listener_;
};

}  // namespace qn
