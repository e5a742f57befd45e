#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

namespace game_wheel {
class WheelWindow;
}

/// The window of the progression wheel, with its gem atelier and its workshop. It shows when the server answers.
class Wheel : public Controller {
  OBJECT(Wheel)
 public:
  Wheel();
  ~Wheel() override;

  /// Asks for the wheel of a player. That of another can only be looked at.
  void showWheelOf(std::uint32_t playerId);
  /// Closes the window, or asks for the character's own wheel.
  void toggle();
  void hide();

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1310}; }
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  game_wheel::WheelWindow& window() const;

  Ref<game_wheel::WheelWindow> window_;
};

}  // namespace qn
