#include "modules/game_taskboard/soulseal_fights.h"

namespace qn::game_taskboard {

Class& SoulsealFights::type() {
  static Class c = Class::of<SoulsealFights>("SoulsealFights", Object::type());
  return c;
}

}  // namespace qn::game_taskboard
