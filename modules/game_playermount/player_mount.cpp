/*
 * Binds a key that mounts and dismounts while a game with mounts runs, and offers the same to
 * scripts. The binding belongs to keyOwner_, an object made when the game goes online and
 * destroyed when it goes offline or the module ends.
 */
#include "modules/corelib/keybind/keybind.h"
#include "modules/gamelib/players.h"
#include "modules/modulelib/controller.h"

#include "engine/base/translation_marker.h"

namespace qn::game_playermount {

/// The key that mounts and dismounts, in games that have mounts.
class PlayerMount : public Controller {
  OBJECT(PlayerMount)
 protected:
  void onInit() override {
    // Ahead of every module's onGameStart: of two actions with one default key, the first gets it.
    connect(this, session().gameStarted, [this] { online(); });
    // A module that starts in the middle of a game gets no gameStarted for it.
    if (session().isOnline()) online();
    connect(this, session().gameEnded, [this] { offline(); });
  }
  void onTerminate() override { offline(); }

 private:
  void online() {
    // keyOwner_ also shows that the key is bound, so a second call, as from a script, does not
    // bind it twice.
    if (keyOwner_ || !session().hasFeature(Feature::GamePlayerMounts)) return;
    keyOwner_ = make<Object>();
    keybind().add(keyOwner_.get(), {N_("Movement"), N_("Mount/dismount"), "Ctrl+R"}, [] { toggleMount(); });
  }
  void offline() {
    // The member is emptied as the owner is taken out, so a repeated call finds nothing to do.
    if (const Ref<Object> owner = std::exchange(keyOwner_, nullptr)) owner->destroy();
  }
  static void ride(bool on) {
    if (session().localPlayer()) setMounted(on);
  }
  static void toggleMount() {
    if (const LocalPlayer* player = session().localPlayer()) setMounted(!isMounted(*player));
  }

  Ref<Object> keyOwner_;
};

MODULE(game_playermount, PlayerMount, 1050)

Class& PlayerMount::type() {
  static Class c = Class::of<PlayerMount>("PlayerMount", Controller::type())
                       .operation("online", &PlayerMount::online)
                       .operation("offline", &PlayerMount::offline)
                       .operation("toggleMount", [](PlayerMount&) { toggleMount(); })
                       .operation("mount", [](PlayerMount&) { ride(true); })
                       .operation("dismount", [](PlayerMount&) { ride(false); });
  return c;
}

}  // namespace qn::game_playermount
