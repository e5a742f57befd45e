#pragma once

#include <string>

#include "engine/base/class.h"

namespace qn {

/// A self-contained part of the program: one folder with its code, layouts, templates and pictures.
///
/// Its public interface is one small header. Others look it up by type, and go on when it is not loaded:
///
///     if (auto* console = loaded<Console>()) console->addText(text);
///
/// Handlers, timers and whatever else is given an owner end with the module that owns them.
class Module : public Object {
  OBJECT(Module)
 public:
  /// Starts its work. Throws when it cannot; the module is then not loaded.
  virtual void init() {}
  /// Undoes what does not end by itself.
  virtual void terminate() {}

  /// The folder's name, such as "client_options".
  const std::string& name() const { return name_; }
  /// Where its files are, such as "/modules/client_options".
  const std::string& folder() const { return folder_; }

 private:
  friend class ModuleLoader;
  std::string name_, folder_;
};

/// What the loader knows of a module before it is loaded. Each module folder has one, written with MODULE.
struct ModuleDescriptor {
  static constexpr int kOnRequest = -1;

  const char* name;
  Ref<Module> (*make)();
  /// Modules load by rising priority; one on request only loads when it is asked for.
  int priority = kOnRequest;
};

/// In one source file of every module folder: `MODULE(client_options, OptionsModule, 120)`. The build finds it by
/// the folder's name, in whichever namespace it stands; nothing else lists the modules.
#define MODULE(folder, T, ...)                  \
  extern "C" const ::qn::ModuleDescriptor module_##folder; \
  const ::qn::ModuleDescriptor module_##folder{#folder, [] { return ::qn::Ref<::qn::Module>(new T); }, ##__VA_ARGS__};

/// The loaded module of this type, or none.
template <class T>
T* loaded();

namespace detail {
Module* loadedModule(const Class& type);
}

template <class T>
T* loaded() {
  return static_cast<T*>(detail::loadedModule(T::type()));
}

}  // namespace qn
