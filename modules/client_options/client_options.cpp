#include "modules/client_options/client_options.h"

#include "engine/graphics/window.h"
#include "engine/system/settings.h"
#include "engine/system/sound.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/view/drag_icon.h"
#include "engine/view/map_options.h"
#include "modules/client_options/option_rules.h"
#include "modules/client_options/options.h"

namespace qn {

using namespace client_options;

namespace {

constexpr int kRescaleAfterMs = 250;  // a slider that moves would change all windows under the mouse

/// 0 leaves it to the display.
double interfaceScale(double option) { return option == 0 ? 0 : scaleFactor(option); }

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
  for (auto [kind, volume] : volumes) sound.channel(kind)->setGain(gain(volume, o.soundMaster));
  sound.channel(SoundKind::Music)->setEnabled(!isSilent(o.soundMusic));
  sound.channel(SoundKind::Interface)->setEnabled(o.soundUIsubChannelsInteractions);
  sound.setEnabled(!isSilent(o.soundMaster));
}

}  // namespace

Class& ClientOptions::type() {
  static Class c = Class::of<ClientOptions>("ClientOptions", Module::type())
                       .operation("getOption", [](ClientOptions&, Value name) { return getOption(name.asText()); })
                       .operation("setOption", [](ClientOptions&, Value name, Value value,
                                                  bool force) { setOption(name.asText(), value, force); })
                       .operation("saveOptions", [](ClientOptions&) { settings().save(); })
                       .operation("toggleMute", &ClientOptions::toggleMute);
  return c;
}

MODULE(client_options, ClientOptions, 110)

void ClientOptions::init() {
  followWindow();
  followCursors();
  followMap();
  followSound();
}

void ClientOptions::followWindow() {
  auto& window = Window::the();
  followOption(this, &Options::vsync, [&](bool on) { window.setVerticalSync(on); });
  followOption(this, &Options::fullscreen, [&](bool on) { window.setFullscreen(on); });
  followOption(this, &Options::backgroundFrameRate,
               [&](int limit) { window.setFrameRateLimit(frameRateLimit(limit)); });
  window.setScale(interfaceScale(options().hudScale));
  followOption(this, &Options::hudScale, [&, this](double scale) {
    if (rescaling_) rescaling_->cancel();
    rescaling_ = scheduleEvent(
        this, [&window, scale] { window.setScale(interfaceScale(scale)); }, kRescaleAfterMs);
  });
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
  const auto opacity = [this](int GraphicsOptions::*option, double MapOptions::*what) {
    followOption(this, option, [what](int percent) { MapOptions::set(what, percent / 100.0); });
  };
  opacity(&Options::setEffectAlphaScroll, &MapOptions::effectOpacity);
  opacity(&Options::setMissileAlphaScroll, &MapOptions::missileOpacity);
  followOption(this, &Options::drawEffectOnTop, [](bool on) { MapOptions::set(&MapOptions::areEffectsOnTop, on); });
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
  if (!isSilent(master)) settings().set(kBefore, master);
  setOption(&Options::soundMaster, toggledMaster(master, before));
}

}  // namespace qn
