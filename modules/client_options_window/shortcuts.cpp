#include "modules/client_options_window/shortcuts.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/client_options/client_options.h"
#include "modules/client_options/option_rules.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/corelib/login_state.h"
#include "modules/gamelib/character_file.h"
#include "modules/gamelib/players.h"

namespace qn::client_options_window {

namespace {

void toggleMute() {
  if (auto* module = loaded<ClientOptions>()) module->toggleMute();
}

void toggle(bool GraphicsOptions::*option) { setOption(option, !(options().*option)); }

constexpr const char* kSharedPreset = "controls-preset-shared";  // the last one chosen that is no character's own
constexpr const char* kLastPresets = "controls-preset-last";     // by character

bool isOfCharacter(const std::string& preset) {
  const Value characters = loginState().characters;
  return preset == session().characterName() || std::ranges::any_of(characters.list(), [&](const Value& character) {
           return character.record().get("name").text() == preset;
         });
}

std::string sharedPreset() {
  const KeyPresets& presets = keybind().presets();
  std::vector<std::string> shared = presets.names();
  std::erase_if(shared, isOfCharacter);
  // The one that was kept may turn out to be a character's: before a login nobody knows their names.
  for (const std::string& each : {settings().read<std::string>(kSharedPreset).value_or(""), presets.current()})
    if (std::ranges::count(shared, each)) return each;
  return shared.empty() ? "" : shared.front();
}

void choosePresetFor(const std::string& character) {
  KeyPresets& presets = keybind().presets();
  const std::string last = settings().node(kLastPresets).get(characterKey(character)).text();
  const Vocation vocation = baseVocation(needed(session().localPlayer()).vocation());
  // Who has no vocation yet gets a set of his own, and keeps it later, unless the tutorial selects his vocation's.
  const std::string usual = vocation == Vocation::None ? character : vocationName(vocation);
  if (vocation == Vocation::None && last.empty()) presets.add(character);
  if (options().autoSwitchPreset && presets.has(character))
    presets.select(character);
  else if (presets.has(last))
    presets.select(last);
  else if (last.empty() && presets.has(usual))
    presets.select(usual);
  else if (options().autoSwitchPreset || isOfCharacter(presets.current()))  // another character's own is never his
    presets.select(sharedPreset());
}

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
  // One that he has chosen since the last game is meant for the next, unless it is another character's own.
  const auto isForNext = std::make_shared<bool>();
  connect(owner, session().gameStarted, [isForNext] {
    const std::string &chosen = keybind().presets().current(), &character = session().characterName();
    const bool isOfOther = chosen != character && isOfCharacter(chosen);
    if (!std::exchange(*isForNext, false) || isOfOther) choosePresetFor(character);
  });
  connect(owner, keybind().presets().selected, [isForNext](const std::string& name) {
    *isForNext = !session().isOnline();
    if (!isOfCharacter(name)) settings().set(kSharedPreset, name);
  });
  connect(owner, keybind().presets().renamed, [](const std::string& from, const std::string& to) {
    if (settings().read<std::string>(kSharedPreset) == from) settings().set(kSharedPreset, to);
    for (const auto& [character, last] : Record(settings().node(kLastPresets)))
      if (last.text() == from) settings().merge(kLastPresets, {{character, to}});
  });
}

void rememberPreset(Object* game) {
  const auto remember = [character = characterKey(session().characterName())] {
    settings().merge(kLastPresets, {{character, keybind().presets().current()}});
  };
  remember();
  connect(game, keybind().presets().selected, remember);
}

}  // namespace qn::client_options_window
