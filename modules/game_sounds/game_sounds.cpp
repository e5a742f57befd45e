#include "engine/game/session.h"
#include "engine/modules/module.h"
#include "modules/client_options/options.h"
#include "modules/game_sounds/sound_rules.h"

namespace qn::game_sounds {

/// Plays the server's sounds, as far as the player wants to hear them.
class GameSounds : public Module {
  OBJECT(GameSounds)
 public:
  void init() override {
    connect(this, Session::heard<event::SoundEffect>(), [](const event::SoundEffect& effect) {
      if (!session().isOnline()) return;
      if (const auto playback = playbackOf(effect, session().localPlayer()->position(), options()))
        Sound::the().playNumbered(static_cast<int>(effect.sound), playback->channel, playback->gain);
    });
  }
};

Class& GameSounds::type() {
  static Class c = Class::of<GameSounds>("GameSounds", Module::type());
  return c;
}

MODULE(game_sounds, GameSounds, 1015)

}  // namespace qn::game_sounds
