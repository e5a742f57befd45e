#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/system/temporary_folder.h"
#include "modules/all_modules.h"

// For the tests of modules, which run in the program's folder.
namespace qn {

/// Opens the program's files, writes into an empty folder, and loads these modules.
inline void useModules(const std::vector<std::string>& names) {
  static const TemporaryFolder written;
  static const bool once = [] {
    Files::the().setWorkFolder(std::filesystem::current_path());
    Files::the().setWriteFolderAt(written.place());
    addAllModules(ModuleLoader::the());
    return true;
  }();
  if (!once) return;
  for (const std::string& name : names)
    if (!ModuleLoader::the().load(name)) throw std::runtime_error("cannot load " + name);
}

/// Runs a script as if it stood in this file, and gives its result. Throws when it fails.
inline Value runScript(const std::string& text, const std::string& file = "/test.lua") {
  auto script = ScriptHost::the().compile(text, file);
  if (!script.function) throw std::runtime_error(script.error);
  return script.function->call({});
}

}  // namespace qn
