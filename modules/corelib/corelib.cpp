#include "modules/corelib/corelib.h"

#include <stdexcept>

#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "modules/corelib/published.h"

namespace qn {

MODULE(corelib, Corelib)

Class& Corelib::type() {
  static Class c = Class::of<Corelib>("Corelib", Module::type());
  return c;
}

void Corelib::init() {
  publishServices(ScriptHost::the());
  // In the order of their names: constants.lua comes before those that need its numbers at once.
  for (const std::string& path : Files::the().listFiles(folder()))
    if (path.ends_with(".lua")) runFile(path);
}

void Corelib::runFile(const std::string& path) {
  const auto text = Files::the().read(path);
  if (!text) throw std::runtime_error("cannot read " + path);
  auto script = ScriptHost::the().compile(*text, path, {"engine"});
  if (!script.function) throw std::runtime_error(script.error);
  const Value engine = libraryFunctions(ScriptHost::the());
  script.function->call({&engine, 1});
}

}  // namespace qn
