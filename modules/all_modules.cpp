#include "modules/all_modules.h"

namespace qn {

void loadAllModules(ModuleLoader& loader) {
  loader.autoLoad(99);
  for (const char* name : {"corelib", "gamelib", "startup"}) loader.load(name);
  loader.autoLoad(999);
  for (const char* name : {"game_shaders", "client", "game_interface"}) loader.load(name);
  loader.autoLoad(9999);
}

}  // namespace qn
