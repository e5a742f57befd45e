/*
 * Loads the data files for the client version, at start and at each change of it. If loading
 * reports errors, they are shown together in one box and both versions are set back to 0.
 */
#include "modules/game_things/game_things.h"

#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/game/data_loading.h"
#include "engine/game/session.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn {

MODULE(game_things, GameThings, 200)

Class& GameThings::type() {
  static Class c = Class::of<GameThings>("GameThings", Controller::type())
                       .property("ThingsLoaderController", [](GameThings& self) { return &self; })
                       .operation("isLoaded", &GameThings::isLoaded)
                       .operation("setFileName", [](GameThings& things, const std::optional<std::string>& name) {
                         // A script may pass nil, which clears the name.
                         things.setFileName(name.value_or(""));
                       });
  return c;
}

void GameThings::onInit() {
  connect(this, session().clientVersionChanged, [this] { load(); });
  // A version set before this module was loaded gives no signal any more.
  if (session().clientVersion() != 0) load();
}

void GameThings::load() {
  const GameDataLoad load = loadGameData(session(), fileName_);
  // Version 0 stands for none, so it never counts as loaded, even if loading for it reports
  // success.
  isLoaded_ = load.isLoaded && session().clientVersion() != 0;
  if (load.errors.empty()) return;
  const Ref<MessageBox> box = &tell(tr("Error"), join(load.errors, "\n"));
  // Whoever asked for the version may open a box of his own.
  addEvent(this, [box = Weak(box.get())] {
    if (!box) return;
    showOnTop(*box.get());
  });
  session().setClientVersion(0);
  session().setProtocolVersion(0);
}

}  // namespace qn
