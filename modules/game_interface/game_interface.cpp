#include "modules/game_interface/game_interface.h"

namespace qn {

Class& GameInterface::type() {
  static Class c = Class::of<GameInterface>("GameInterface", Controller::type());
  return c;
}

}  // namespace qn
