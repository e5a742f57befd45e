/*
 * Keeps the keyboard bound to the hotkeys of the current preset and chat mode. A change of either,
 * or the start of a game, leads to bind, which drops the former bindings and makes them afresh.
 */
#include "engine/game/session.h"
#include "engine/toolkit/keyboard.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_preset_hotkeys/hotkey_effects.h"

namespace qn::game_preset_hotkeys {

/// Binds the hotkeys of the key preset in force on the game screen, while a game runs.
class PresetHotkeys : public Controller {
  OBJECT(PresetHotkeys)
 public:
  void onInit() override {
    connect(this, keybind().presets().changed, [this] { bind(); });
    connect(this, keybind().chatModeChanged, [this] { bind(); });
  }
  void onGameStart() override { bind(); }

 private:
  void bind() {
    // The old bindings go before the check below, so that none of them outlasts a call made
    // without a game. Left in place, they would act alongside the new ones.
    for (const Ref<Slot>& slot : bound_) slot->disconnect();
    bound_.clear();
    auto* screen = loaded<GameInterface>();
    if (!screen || !session().isOnline()) return;
    for (const Hotkey& hotkey : keybind().presets().hotkeys(keybind().chatMode())) {
      for (const std::string& combo : {hotkey.keys.primary, hotkey.keys.secondary}) {
        if (combo.empty()) continue;
        // The action holds its own copy of the hotkey, since it runs long after the loop has
        // ended.
        auto act = [hotkey] { perform(hotkey); };
        bound_.push_back(repeats(hotkey.action) ? keyboard().bindKeyPress(phase(), combo, act, screen->rootPanel())
                                                : keyboard().bindKeyDown(phase(), combo, act, screen->rootPanel()));
      }
    }
  }

  std::vector<Ref<Slot>> bound_;
};

Class& PresetHotkeys::type() {
  static Class c = Class::of<PresetHotkeys>("PresetHotkeys", Controller::type())
                       .operation("perform", [](PresetHotkeys&, HotkeyAction action, const HotkeyData& data) {
                         perform({action, data, {}});
                       });
  return c;
}

MODULE(game_preset_hotkeys, PresetHotkeys, 500)

}  // namespace qn::game_preset_hotkeys
