#include "modules/game_wheel/wheel.h"

#include "engine/protocol/messages/wheel.h"

namespace qn {

MODULE(game_wheel, Wheel, 1200)

Class& Wheel::type() {
  static Class c = Class::of<Wheel>("Wheel", Controller::type()).operation("showWheelOf", &Wheel::showWheelOf);
  return c;
}

void Wheel::showWheelOf(std::uint32_t playerId) { session().send(request::RequestWheel{playerId}); }

}  // namespace qn
