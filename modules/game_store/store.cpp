#include "modules/game_store/store.h"

namespace qn {

Class& Store::type() {
  static Class c = Class::of<Store>("Store", Controller::type());
  return c;
}

}  // namespace qn
