#include "modules/game_taskboard/preferred_lists.h"

namespace qn::game_taskboard {

Class& PreferredLists::type() {
  static Class c = Class::of<PreferredLists>("PreferredLists", Object::type());
  return c;
}

}  // namespace qn::game_taskboard
