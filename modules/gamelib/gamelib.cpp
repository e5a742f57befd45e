#include "engine/modules/module.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/toolkit/classes.h"
#include "modules/gamelib/amounts.h"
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
    publishAmounts(ScriptHost::the());
    for (const std::string& path : Files::the().listFiles(folder()))
      if (path.ends_with(".lua")) runFile(path);
    addWidgetClass(CreatureButton::type());
  }

 private:
  static void runFile(const std::string& path) {
    const auto script = ScriptHost::the().compile(Files::the().read(path).value_or(""), path);
    if (!script.function) throw std::runtime_error(script.error);
    script.function->call({});
  }
};

MODULE(gamelib, Gamelib)

Class& Gamelib::type() {
  static Class c = Class::of<Gamelib>("Gamelib", Module::type());
  return c;
}

}  // namespace qn
