#pragma once

#include "engine/modules/module_loader.h"

namespace qn {

/// Adds every module of the program to the loader. The build makes its code from the modules' folders.
void addAllModules(ModuleLoader& loader);
/// Only those that a window needs: enough for the updater, which comes before the rest.
void loadFirstModules(ModuleLoader& loader);
/// Loads what a player gets at the start, in the order in which the modules build on each other.
void loadAllModules(ModuleLoader& loader);

}  // namespace qn
