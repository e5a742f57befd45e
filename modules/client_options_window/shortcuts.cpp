#include "modules/client_options_window/shortcuts.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/client_options/client_options.h"
#include "modules/client_options/option_rules.h"
#include "modules/corelib/keybind/keybind.h"

namespace qn::client_options_window {

namespace {

void toggleMute() {
  if (auto* module = loaded<ClientOptions>()) module->toggleMute();
}

void toggle(bool GraphicsOptions::*option) { setOption(option, !(options().*option)); }

}  // namespace

void addAudioButton(Object* owner, TopMenu& menu) {
  const Weak<Widget> button = &menu.addToggleButton(
      owner, {.id = "audioButton", .description = tr("Audio"), .action = toggleMute, .front = true});
  followOption(owner, &Options::soundMaster, [button](int volume) {
    const char* icon = client_options::isSilent(volume) ? "/images/topbuttons/button_mute_pressed"
                                                        : "/images/topbuttons/button_mute_up";
    if (button) button->change(&ComputedStyle::icon, Image::load(icon));
  });
}

void addKeyActions(Object* owner) {
  keybind().add(owner, {N_("UI"), N_("Toggle Fullscreen"), "Ctrl+Shift+F"}, [] { toggle(&Options::fullscreen); });
  keybind().add(owner, {N_("UI"), N_("Show/hide FPS / lag indicator")}, [] {
    toggle(&Options::showPing);
    toggle(&Options::showFps);
  });
  keybind().add(owner, {N_("UI"), N_("Show/hide Creature Names and Bars"), "Ctrl+N"},
                [] { changeOptions(client_options::stepNamesAndBars); });
  keybind().add(owner, {N_("Sound"), N_("Mute/unmute")}, [] { toggleMute(); });
}

void followPresetChoices(Object* owner) {
  // Not followOption: after a start, the preset that was last in force holds.
  connect(owner, optionChanged(), [](const std::string& name) {
    if (name == "listKeybindsPanel" && keybind().presets().select(options().listKeybindsPanel)) settings().save();
  });
  connect(owner, session().gameStarted, [] {
    if (options().autoSwitchPreset) keybind().presets().select(session().characterName());
  });
}

}  // namespace qn::client_options_window
