/*
 * Gives Proficiency its runtime Class below Controller, made once on first use.
 */
#include "modules/game_proficiency/proficiency.h"

namespace qn {

Class& Proficiency::type() {
  static Class c = Class::of<Proficiency>("Proficiency", Controller::type());
  return c;
}

}  // namespace qn
