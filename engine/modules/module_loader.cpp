/*
 * Keeps two lists: the modules that can be loaded, sorted by priority, and the loaded ones in the
 * order of loading. Loading makes a module, names it, lists it and runs init; unloading runs
 * terminate, takes it off the list and destroys it. While init or terminate runs, the module is
 * marked as the owner of the running code, which is also how calling finds it.
 */
#include "engine/modules/module_loader.h"

#include <algorithm>

#include "engine/base/log.h"

namespace qn {

Class& Module::type() {
  static Class c = Class::of<Module>("Module", Object::type()).nameSpace().property("folder", &Module::folder);
  return c;
}

Class& ModuleLoader::type() {
  static Class c =
      Class::of<ModuleLoader>("ModuleLoader", Object::type())
          .nameSpace()
          .operation("modules", &ModuleLoader::modules)
          .operation("find", [](ModuleLoader& loader, const std::string& name) { return loader.find(name); })
          .operation("reloadAll", &ModuleLoader::reloadAll);
  return c;
}

ModuleLoader& ModuleLoader::the() {
  static Ref<ModuleLoader> loader = make<ModuleLoader>();
  return *loader;
}

void ModuleLoader::add(const ModuleDescriptor& descriptor, std::string folder) {
  // Only the descriptor's address is kept, so it has to live as long as the loader.
  known_.push_back({&descriptor, std::move(folder)});
  // The sort is stable: modules of equal priority load in the order in which they were added.
  std::ranges::stable_sort(known_, {}, [](const Known& known) { return known.descriptor->priority; });
}

void ModuleLoader::autoLoad(int maxPriority) {
  // Goes through a copy, since a module's init may add others and so move the entries of the list.
  for (const Known& known : std::vector(known_)) {
    const int priority = known.descriptor->priority;
    if (priority != ModuleDescriptor::kOnRequest && priority <= maxPriority) load(known.descriptor->name);
  }
}

const ModuleLoader::Known* ModuleLoader::known(std::string_view name) const {
  for (const Known& known : known_)
    if (known.descriptor->name == name) return &known;
  return nullptr;
}

bool ModuleLoader::load(std::string_view name) {
  if (find(name)) return true;
  const Known* known = this->known(name);
  if (!known) {
    warning("There is no module {}.", name);
    return false;
  }
  CallStack stack;
  const CodeOwnerScope nobody(nullptr);  // its connections must not be owned by whoever asked for the module
  Ref<Module> module = known->descriptor->make();
  // Name and folder are set before init, which may need them.
  module->name_ = known->descriptor->name;
  module->folder_ = known->folder;
  // Listed before init, so that lookups from there find the module and a nested load of the same
  // name returns at once. A failure takes it off again.
  loaded_.push_back(module);
  try {
    CodeOwnerScope code(module.get());
    module->init();
  } catch (const std::exception& failure) {
    error("Unable to load module {}: {}", name, failure.what());
    std::erase(loaded_, module);
    module->destroy();
    return false;
  }
  return true;
}

void ModuleLoader::unload(std::string_view name) {
  // This reference keeps the module alive once it is off the list, and with it the name, which
  // unloadAll passes straight from the module.
  Ref<Module> module = find(name);
  if (!module) return;
  CallStack stack;
  try {
    CodeOwnerScope code(module.get());
    // A module that throws here is reported and still removed.
    module->terminate();
  } catch (const std::exception& failure) {
    error("Module {} did not end cleanly: {}", name, failure.what());
  }
  std::erase(loaded_, module);
  module->destroy();
}

// The last one loaded goes first, so modules end before those that were there when they started.
// The list is read anew each time, as terminate may change it.
void ModuleLoader::unloadAll() {
  while (!loaded_.empty()) unload(loaded_.back()->name());
}

void ModuleLoader::reloadAll() {
  // The names are copied because the modules that hold them are destroyed before the loading
  // begins.
  std::vector<std::string> names;
  for (const Ref<Module>& module : loaded_) names.push_back(module->name());
  unloadAll();
  for (const std::string& name : names) load(name);
}

Module* ModuleLoader::find(std::string_view name) const {
  auto found =
      std::ranges::find(loaded_, name, [](const Ref<Module>& module) { return std::string_view(module->name()); });
  return found == loaded_.end() ? nullptr : found->get();
}

Module* ModuleLoader::calling() const {
  Object* code = CodeOwnerScope::code();
  // The running code may belong to an object that is no module, so its class is checked before the
  // cast.
  return code && code->classOf().isA(Module::type()) ? static_cast<Module*>(code) : nullptr;
}

std::vector<ModuleLoader::Entry> ModuleLoader::modules() const {
  std::vector<Entry> entries;
  for (const Known& known : known_)
    entries.push_back({known.descriptor->name, find(known.descriptor->name) != nullptr});
  // The known modules are sorted by priority; the result is sorted by name.
  std::ranges::sort(entries, {}, &Entry::name);
  return entries;
}

Module* detail::loadedModule(const Class& type) {
  // A module of a derived class matches too; among several the one loaded first is returned.
  for (const Ref<Module>& module : ModuleLoader::the().loaded_)
    if (module->classOf().isA(type)) return module.get();
  return nullptr;
}

}  // namespace qn
