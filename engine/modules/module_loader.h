#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/modules/module.h"

namespace qn {

/// Loads, unloads and reloads modules, also while the game runs and from a module's own handlers.
class ModuleLoader : public Object {
  OBJECT(ModuleLoader)
 public:
  static ModuleLoader& the();

  /// Adds a module to those that can be loaded; its folder is such as "/modules/client".
  void add(const ModuleDescriptor& descriptor, std::string folder);

  /// Loads by rising priority, up to this one, what is not loaded yet and does not wait to be asked for.
  void autoLoad(int maxPriority);
  /// Whether the module is loaded afterwards. One that is unknown or fails is reported.
  bool load(std::string_view name);
  void unload(std::string_view name);
  void unloadAll();
  /// Unloads all and loads the same again, in the same order.
  void reloadAll();

  /// The loaded module of this name, or none.
  Module* find(std::string_view name) const;
  /// Whose code runs at this moment, also in callbacks; none outside a module.
  Module* calling() const;

  struct Entry {
    std::string name;
    bool isLoaded;
  };
  /// All that can be loaded, by name.
  std::vector<Entry> modules() const;

 private:
  friend Module* detail::loadedModule(const Class& type);
  struct Known {
    const ModuleDescriptor* descriptor;
    std::string folder;
  };
  const Known* known(std::string_view name) const;

  std::vector<Known> known_;
  std::vector<Ref<Module>> loaded_;  // in the order in which they were loaded
};

DESCRIBE(ModuleLoader::Entry, name, isLoaded)

}  // namespace qn
