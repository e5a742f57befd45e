#include "engine/modules/module.h"
#include "engine/script/script_host.h"
#include "engine/toolkit/classes.h"
#include "modules/gamelib/creature_button.h"
#include "modules/gamelib/players.h"
#include "modules/gamelib/vocabulary.h"

namespace qn {

/// What modules share about the game is in the headers of this folder; scripts get it when this loads.
class Gamelib : public Module {
  OBJECT(Gamelib)
 public:
  void init() override {
    publishVocabulary(ScriptHost::the());
    publishPlayerQueries();
    addWidgetClass(CreatureButton::type());
  }
};

MODULE(gamelib, Gamelib)

Class& Gamelib::type() {
  static Class c = Class::of<Gamelib>("Gamelib", Module::type());
  return c;
}

}  // namespace qn
