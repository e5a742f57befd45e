#include "modules/game_cyclopedia/cyclopedia.h"

namespace qn {

Class& Cyclopedia::type() {
  static Class c = Class::of<Cyclopedia>("Cyclopedia", Controller::type());
  return c;
}

}  // namespace qn
