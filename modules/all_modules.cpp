/*
 * Loads the modules in stages, calling autoLoad with 99, 999 and 9999 in turn and loading the
 * named modules in between.
 */
#include "modules/all_modules.h"

namespace qn {

void loadFirstModules(ModuleLoader& loader) {
  loader.autoLoad(99);
  for (const char* name : {"corelib", "gamelib", "startup"}) loader.load(name);
}

void loadAllModules(ModuleLoader& loader) {
  loadFirstModules(loader);
  loader.autoLoad(999);
  for (const char* name : {"game_shaders", "client", "game_interface"}) loader.load(name);
  loader.autoLoad(9999);
}

}  // namespace qn
