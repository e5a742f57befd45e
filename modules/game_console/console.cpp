#include "modules/game_console/console.h"

namespace qn {

Class& Console::type() {
  static Class c = Class::of<Console>("Console", Controller::type());
  return c;
}

}  // namespace qn
