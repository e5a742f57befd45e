#include "modules/client_entergame/enter_game.h"

namespace qn {

Class& EnterGame::type() {
  static Class c = Class::of<EnterGame>("EnterGame", Module::type()).operation("firstShow", &EnterGame::firstShow);
  return c;
}

}  // namespace qn
