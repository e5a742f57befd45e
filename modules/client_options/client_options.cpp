/*
 * Carries the player's options over to the window, the cursor, the map view, the effects and the
 * sound, and gives scripts access to them. init() calls one follow method for each group, which
 * ties handlers to its options through followOption(); the handlers write to shared objects such
 * as Window, MapOptions and Sound. Where a result depends on more than its option, as on focus,
 * server features or the login, a signal for that leads to the same code. Script calls about the
 * options window are passed on to its own module.
 */
#include "modules/client_options/client_options.h"

#include "engine/base/ownership.h"
#include "engine/base/scoped_flag.h"
#include "engine/game/data_loading.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/modules/module_loader.h"
#include "engine/system/settings.h"
#include "engine/system/sound.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/view/drag_icon.h"
#include "engine/view/map_options.h"
#include "modules/client_options/effect_preloader.h"
#include "modules/client_options/option_rules.h"
#include "modules/client_options/options.h"

namespace qn {

using namespace client_options;

namespace {

constexpr int kRescaleAfterMs = 250;  // of a burst of changes, only the last counts

// Sets every channel anew whichever volume has changed, since each gain depends on the master as
// well. Kinds without an option of their own are held at 100 and so move with the master alone.
void applyVolumes() {
  const Options& o = options();
  const std::pair<SoundKind, int> volumes[] = {
      {SoundKind::Music, o.soundMusic},
      {SoundKind::Ambient, o.soundAmbience},
      {SoundKind::Item, o.soundItems},
      {SoundKind::Event, o.soundEventVolume},
      {SoundKind::Interface, o.soundUI},
      {SoundKind::Effect, 100},
      {SoundKind::Spells, 100},
      {SoundKind::OwnBattles, 100},
      {SoundKind::OtherPlayers, 100},
      {SoundKind::Creature, 100},
      {SoundKind::Bot, 100},
      {SoundKind::Secondary, 100},
  };
  auto& sound = Sound::the();
  sound.setMasterVolume(o.soundMaster);
  for (auto [kind, volume] : volumes) sound.channel(kind)->setGain(gain(volume, o.soundMaster));
  // Music, and the sound as a whole, are switched off when their volume is silent, on top of the
  // gain; the interface channel obeys a switch of its own.
  sound.channel(SoundKind::Music)->setEnabled(!isSilent(o.soundMusic));
  sound.channel(SoundKind::Interface)->setEnabled(o.soundUIsubChannelsInteractions);
  sound.setEnabled(!isSilent(o.soundMaster));
}

// Ties a percentage option to the opacity it sets on the map. `isBySource` tells which servers it
// is for: those with Feature::GameEffectSource, or those without.
struct Opacity {
  int GraphicsOptions::*option;
  double MapOptions::*onMap;
  bool isBySource;
};
constexpr Opacity kOpacities[] = {
    {&Options::setEffectAlphaScroll, &MapOptions::effectOpacity, false},
    {&Options::setMissileAlphaScroll, &MapOptions::missileOpacity, false},
    {&Options::setOwnSpellEffectAlphaScroll, &MapOptions::ownOpacity, true},
    {&Options::setOtherPlayerSpellEffectAlphaScroll, &MapOptions::otherPlayersOpacity, true},
    {&Options::setCreatureSpellEffectAlphaScroll, &MapOptions::creaturesOpacity, true},
    {&Options::setBossAreaCreatureEffectAlphaScroll, &MapOptions::bossAreaOpacity, true},
};

/// Only the options that are shown for this server apply.
void applyOpacities() {
  const bool hasSources = session().hasFeature(Feature::GameEffectSource);
  // An option that does not apply gives 1.0, or the value from the server before would linger. On
  // a server with the feature, an own-spell option of 40 gives 0.4 while the general effect
  // opacity is 1.0; 150 would be cut to 1.0.
  for (const auto& [option, onMap, isBySource] : kOpacities)
    MapOptions::set(onMap, isBySource == hasSources ? std::clamp(options().*option / 100.0, 0.0, 1.0) : 1.0);
}

/// Called by name, since including the options window here would make a cycle.
template <FixedText Operation>
Value askWindow(ClientOptions&, Arguments arguments) {
  // Looked up at each call, so no pointer to the window's module is kept across a reload; while it
  // is not loaded, the script gets an empty value.
  Module* window = ModuleLoader::the().find("client_options_window");
  return window ? window->call(Operation.text, arguments) : Value();
}

}  // namespace

Class& ClientOptions::type() {
  static Class c = Class::of<ClientOptions>("ClientOptions", Module::type())
                       .operation("getOption", [](ClientOptions&, Value name) { return getOption(name.asText()); })
                       .operation("setOption", [](ClientOptions&, Value name, Value value,
                                                  bool force) { setOption(name.asText(), value, force); })
                       .operation("saveOptions", [](ClientOptions&) { settings().save(); })
                       .operation("toggleMute", &ClientOptions::toggleMute)
                       .property("panels", [](ClientOptions& module) { return askWindow<"getPanels">(module, {}); })
                       .operation("show", &askWindow<"show">)
                       .operation("hide", &askWindow<"hide">)
                       .operation("toggle", &askWindow<"toggle">)
                       .operation("getPanel", &askWindow<"getPanel">)
                       .operation("getPanelName", &askWindow<"getPanelName">)
                       .operation("addButton", &askWindow<"addButton">)
                       .operation("removeButton", &askWindow<"removeButton">)
                       .operation("createCategory", &askWindow<"createCategory">)
                       .operation("removeCategory", &askWindow<"removeCategory">)
                       .operation("openOptionsCategory", &askWindow<"openOptionsCategory">)
                       .operation("setupOptionsMainButton", &askWindow<"setupOptionsMainButton">)
                       .operation("configureCharacterCategories", &askWindow<"configureCharacterCategories">)
                       .operation("addTab", &askWindow<"addTab">)
                       .operation("removeTab", &askWindow<"removeTab">)
                       .operation("updateKeybinds", &askWindow<"updateKeybinds">)
                       .operation("listKeybindsComboBox", &askWindow<"listKeybindsComboBox">)
                       .operation("addNewPreset", &askWindow<"addNewPreset">)
                       .operation("copyPreset", &askWindow<"copyPreset">)
                       .operation("renamePreset", &askWindow<"renamePreset">)
                       .operation("removePreset", &askWindow<"removePreset">)
                       .operation("okPresetWindow", &askWindow<"okPresetWindow">)
                       .operation("cancelPresetWindow", &askWindow<"cancelPresetWindow">)
                       .operation("editKeybindPrimary", &askWindow<"editKeybindPrimary">)
                       .operation("editKeybindSecondary", &askWindow<"editKeybindSecondary">)
                       .operation("resetActions", &askWindow<"resetActions">)
                       .operation("getChatMode", &askWindow<"getChatMode">)
                       .operation("debug", &askWindow<"debug">);
  return c;
}

MODULE(client_options, ClientOptions, 110)

void ClientOptions::init() {
  followWindow();
  followCursors();
  followMap();
  followEffects();
  followSound();
}

void ClientOptions::followWindow() {
  auto& window = Window::the();
  followOption(this, &Options::vsync, [&](bool on) { window.setVerticalSync(on); });
  followOption(this, &Options::fullscreen, [&](bool on) { window.setFullscreen(on); });
  // The limit depends on the options and the focus together, so a change to either runs this one
  // handler, which reads both afresh.
  const auto limit = [&window, this] { window.setFrameRateLimit(frameRateLimit(options(), hasFocus_)); };
  followOption(this, &Options::backgroundFrameRate, [limit](int) { limit(); });
  followOption(this, &Options::optimizeFps, [limit](bool) { limit(); });
  connect(this, window.focusChanged, [limit, this](bool hasFocus) {
    hasFocus_ = hasFocus;
    limit();
  });
  rescale();
  followOption(this, &Options::hudScale, [this](double) { rescaleSoon(); });
  // A resize raised while rescale() is setting the scale is its own doing; answering it would
  // start another round after the wait.
  connect(this, window.resized, [this] {
    if (!isRescaling_) rescaleSoon();
  });
}

void ClientOptions::rescale() {
  // Only with the option at 0 can the result be handed on as 0; a scale the player picked stays a
  // number, even when it equals the display's density.
  const double chosen = options().hudScale;
  double scale = interfaceScale(chosen);
  // The window then follows at once when it is moved to another display.
  if (chosen == 0 && scale == Window::the().displayDensity()) scale = 0;
  // scale_ holds what was last set from here, not what the window has: as long as the outcome is
  // the same, say 2 after 2, the window is left alone.
  if (std::exchange(scale_, scale) == scale) return;  // a script may have set its own
  const ScopedFlag rescaling(isRescaling_);
  Window::the().setScale(scale);
}

// Each call cancels the one still waiting: changes at 0, 100 and 200 ms give a single rescale at
// about 450. While a mouse button is down, the event only puts itself off for another 250 ms.
void ClientOptions::rescaleSoon() {
  const auto whenReleased = [this] {
    // A slider that is still held would slip under the mouse, and so choose yet another scale.
    Window::the().isAnyButtonPressed() ? rescaleSoon() : rescale();
  };
  if (rescaling_) rescaling_->cancel();
  rescaling_ = scheduleEvent(this, whenReleased, kRescaleAfterMs);
}

void ClientOptions::followCursors() {
  followOption(this, &Options::nativeCursor, [](bool on) {
    cursorChoice().native = on;
    Window::the().useSystemCursor(on);
  });
  followOption(this, &Options::showAnimatedCursor, [](bool on) { cursorChoice().animated = on; });
  followOption(this, &Options::showDragIcon, [](bool on) { DragIcon::isWanted = on; });
}

void ClientOptions::followMap() {
  // The scale of the whole interface has the display's density in it already.
  const auto scale = [this](double InterfaceOptions::*option, double MapOptions::*what) {
    followOption(this, option, [what](double chosen) { MapOptions::set(what, scaleFactor(chosen)); });
  };
  scale(&Options::creatureInformationScale, &MapOptions::creatureScale);
  scale(&Options::staticTextScale, &MapOptions::speechScale);
  scale(&Options::animatedTextScale, &MapOptions::risingScale);
}

void ClientOptions::followEffects() {
  const auto flag = [this](bool GraphicsOptions::*option, bool MapOptions::*what) {
    followOption(this, option, [what](bool on) { MapOptions::set(what, on); });
  };
  flag(&Options::drawEffectOnTop, &MapOptions::areEffectsOnTop);
  flag(&Options::floatingEffect, &MapOptions::areEffectsFloating);
  flag(&Options::forceEffectOptimization, &MapOptions::isOneEffectASquare);
  // A change to one opacity applies the whole table again. So does the start of a game, because
  // the server's features decide which rows count.
  for (const Opacity& opacity : kOpacities) followOption(this, opacity.option, [](int) { applyOpacities(); });
  connect(this, session().gameStarted, [] { applyOpacities(); });

  // Ends the present preloader before making another, so that two do not run side by side. From
  // kFirstWithAppearances on, one is made even with the option off. Offline or without an open
  // window there is none, so an option changed before the login takes effect with gameStarted.
  const auto preload = [this] {
    if (preloading_) preloading_->destroy();
    const bool isWanted = options().asyncTxtLoading || session().clientVersion() >= kFirstWithAppearances;
    preloading_ = isWanted && session().isOnline() && Window::the().isOpen() ? make<EffectPreloader>() : nullptr;
    if (preloading_) endWith(this, *preloading_);
  };
  followOption(this, &Options::asyncTxtLoading, [preload](bool) { preload(); });
  connect(this, session().gameStarted, preload);
}

void ClientOptions::followSound() {
  followOption(this, &Options::soundDevice, [](const std::string& name) { Sound::the().useDevice(name); });
  for (int SoundOptions::*volume : {&Options::soundMaster, &Options::soundMusic, &Options::soundAmbience,
                                    &Options::soundItems, &Options::soundEventVolume, &Options::soundUI})
    followOption(this, volume, [](int) { applyVolumes(); });
  followOption(this, &Options::soundUIsubChannelsInteractions, [](bool) { applyVolumes(); });
}

void ClientOptions::toggleMute() {
  constexpr const char* kBefore = "soundMasterLastVolume";
  const int master = options().soundMaster;
  const int before = settings().read<int>(kBefore).value_or(0);
  // A silent master is not stored, or it would overwrite the volume to return to: a call at 70
  // stores 70, and a later one with the master silent hands that 70 to toggledMaster(). If nothing
  // was stored yet, that gets 0.
  if (!isSilent(master)) settings().set(kBefore, master);
  setOption(&Options::soundMaster, toggledMaster(master, before));
}

}  // namespace qn
