#include "modules/corelib/corelib.h"

#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "modules/corelib/published.h"

namespace qn::corelib {

MODULE(corelib, Corelib)

Class& Corelib::type() {
  static Class c = Class::of<Corelib>("Corelib", Module::type());
  return c;
}

void Corelib::init() {
  publishServices(ScriptHost::the());
  const Value engine = libraryFunctions(ScriptHost::the());
  // In the order of their names: constants.lua comes before those that need its numbers at once.
  for (const std::string& path : Files::the().listFiles(folder()))
    if (path.ends_with(".lua") && !path.ends_with("_test.lua"))
      ScriptHost::the().runFile(path, {"engine"}, {&engine, 1});
}

}  // namespace qn::corelib
