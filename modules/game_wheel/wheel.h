#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// The window of the progression wheel, with its gem atelier and its workshop. It shows when the server answers.
class Wheel : public Controller {
  OBJECT(Wheel)
 public:
  /// Asks for the wheel of a player. That of another can only be looked at.
  void showWheelOf(std::uint32_t playerId);

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1310}; }
};

}  // namespace qn
