#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/game/offline_game.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/system/settings.h"
#include "engine/system/temporary_folder.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/view/classes.h"
#include "modules/all_modules.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/corelib/login_state.h"

// For the tests and benchmarks of modules, which run in the program's folder.
namespace qn {

/// Opens the program's files, writes into an empty folder, and loads these modules.
inline void useModules(const std::vector<std::string>& names) {
  static const TemporaryFolder written;
  static const bool once = [] {
    Files::the().setWorkFolder(std::filesystem::current_path());
    Files::the().setWriteFolderAt(written.place());
    addViewClasses();
    addAllModules(ModuleLoader::the());
    return true;
  }();
  if (!once) return;
  for (const std::string& name : names)
    if (!ModuleLoader::the().load(name)) throw std::runtime_error("cannot load " + name);
}

/// As at the very first start: no module is loaded, no window is open, nothing was written, every option has its
/// default.
inline void resetClient() {
  useModules({});
  ModuleLoader::the().unloadAll();
  root().destroyChildren();
  InputRouter::the().moveMouse({-1, -1});
  root().setSize({1020, 644});
  passTime(0);
  SharedFile::saveAll();  // what is being written must not come afterwards
  for (const auto& entry : std::filesystem::directory_iterator(Files::the().writeFolder()))
    std::filesystem::remove_all(entry.path());
  settings().reload();
  keybind().presets().load();
  loginState().host.clear();
  loadOptions();
}

/// A fresh client with modules in an OfflineGame. Tests take ModuleTest (module_test.h); a benchmark makes one itself:
///
///     ModuleGame game;
///     game.loadAll();
///     game.play();
///     for (auto _ : state) game.server(event::ChangeWorldTime{23, 0});
class ModuleGame : public OfflineGame {
 public:
  ModuleGame() {
    resetClient();
    defineThings();
    openSession();
  }
  ~ModuleGame() {
    closeSession();
    resetClient();
  }

  /// These modules in this order, after the libraries and styles that all need.
  static void load(const std::vector<std::string>& names) {
    useModules({"corelib", "client_styles", "gamelib"});
    useModules(names);
  }
  /// All that a player has. The items stay the few of OfflineGame.
  static void loadAll() {
    loadAllModules(ModuleLoader::the());
    ModuleLoader::the().unload("game_things");
    defineThings();
  }
  /// Begins a game of this version, lets the modules answer, and forgets what they have sent.
  void play(int version = 860, const Position& place = {100, 100, 7}) {
    if (session().isOnline()) session().forceLogout();
    openSession(version);
    enter(place);
    pass(1);
    root().updateLayout();
    sent();
  }

 private:
  HeldClock clock_;
};

/// Runs a script as if it stood in this file, and gives its result. Throws when it fails.
inline Value runScript(const std::string& text, const std::string& file = "/test.lua") {
  auto script = ScriptHost::the().compile(text, file);
  if (!script.function) throw std::runtime_error(script.error);
  return script.function->call({});
}

}  // namespace qn
