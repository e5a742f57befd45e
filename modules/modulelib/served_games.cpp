/*
 * Tells whether a game's version and features are among those served, and keeps a module unloaded
 * until such a game starts.
 */
#include "modules/modulelib/served_games.h"

#include <algorithm>

#include "engine/game/session.h"
#include "engine/modules/module_loader.h"

namespace qn {

bool ServedGames::contains(const Dialect& game) const {
  const auto isOn = [&](Feature feature) { return game.has(feature); };
  // Both version bounds are inclusive, and an empty feature list rules nothing out.
  return game.version >= minVersion && game.version <= maxVersion && std::ranges::all_of(features, isOn) &&
         std::ranges::none_of(withoutFeatures, isOn);
}

void modulelib::unloadUntil(const std::string& module, ServedGames games) {
  const CodeOwnerScope nobody(nullptr);  // the handler outlives the module
  const Ref<Object> waiting = make<Object>();
  // The handler holds waiting itself, since the local reference goes when this function returns.
  connect(waiting.get(), session().gameStarted, [waiting, module, games = std::move(games)] {
    if (!games.contains(session().dialect())) return;
    waiting->destroy();
    session().catchUp([&] { ModuleLoader::the().load(module); });
  });
  ModuleLoader::the().unload(module);
}

}  // namespace qn
