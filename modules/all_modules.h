#pragma once

#include "engine/modules/module_loader.h"

namespace qn {

/// Adds every module of the program to the loader. The build makes its code from the modules' folders.
void addAllModules(ModuleLoader& loader);

}  // namespace qn
