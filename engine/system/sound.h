#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/class.h"

namespace qn {

// clang-format off
enum class SoundKind {
  Music, Ambient, Effect, Spells, Item, Event, OwnBattles, OtherPlayers, Creature, Interface, Bot, Secondary
};
// clang-format on
constexpr std::size_t kSoundKinds = 12;

/// Why something sounds.
enum class SoundRole { Plain, Interface, Server, ServerSecondary, Item };

/// How a sound is heard.
struct SoundCue {
  double gain = 1;  // on top of its channel's
  double pan = 0;   // -1 is left, 1 right
  SoundRole role = SoundRole::Plain;
};

/// One of the kinds of sound, with a volume of its own. Files are named with or without their extension; one that is
/// missing or broken is silent.
class SoundChannel : public Object {
  OBJECT(SoundChannel)
 public:
  void setGain(double gain);  // 0 to 1
  double gain() const { return gain_; }
  /// Off, it cuts its sounds; music waits and goes on later.
  void setEnabled(bool on);
  bool isEnabled() const { return enabled_; }
  /// Once; cuts what a stop lets fade out. Fades are in seconds.
  virtual void play(const std::string& file, double fade = 0, double gain = 1) = 0;
  /// After what plays now; music goes on from its beginning.
  virtual void queue(const std::string& file, double fade = 0) = 0;
  virtual void stop(double fade = 0) = 0;

  struct Playing {
    std::string file;
    double gain;
    bool repeats;
    double pan = 0;
    SoundRole role = SoundRole::Plain;
  };
  virtual std::vector<Playing> playing() const = 0;

 protected:
  bool isHeard() const { return enabled_ && !muted_; }
  /// Makes what plays follow the gain and the switches.
  virtual void apply() = 0;

 private:
  friend class Sound;
  double gain_ = 1;
  bool enabled_ = true;
  bool muted_ = false;  // with all others
};

/// All audio. The device is opened on another thread when the first sound is played; without a device, all of this does
/// nothing.
class Sound : public Object {
  OBJECT(Sound)
 public:
  static Sound& the();
  Sound();
  ~Sound() override;

  SoundChannel* channel(SoundKind kind);
  /// Opens the device and reads a short sound, so that it is heard at once when it is played.
  void loadAhead(const std::string& file);
  void stopAll();
  /// Switches everything off and on; a channel that is off by itself stays so.
  void setEnabled(bool on);
  bool isEnabled() const { return enabled_; }
  /// How loud the whole is at this moment, 0 to 1.
  double level() const;
  double level(SoundKind kind) const;
  /// In percent. Only a note for those who show it: the channels' gains include it.
  int masterVolume() const { return masterVolume_; }
  void setMasterVolume(int percent) { masterVolume_ = percent; }

  /// Their full names, empty until they are known: devicesFound tells.
  const std::vector<std::string>& devices();
  void useDevice(const std::string& name);  // "(auto-select)" leaves the choice to the system
  Signal<"onDevicesFound", Sound&> devicesFound;

  /// Numbered sounds of the game's data, such as clicks (2774, 2785); those that it lacks are in "/sounds", or silent.
  void loadNumbered(const std::string& folder) { numbered_ = folder; }
  void playNumbered(int number, SoundKind kind = SoundKind::Interface, SoundCue cue = {.role = SoundRole::Interface});
  /// Empty for one that is missing.
  std::string numberedFile(int number) const;
  /// These numbered sounds repeat on a channel from now on, and no others; those that play already go on.
  void setLoops(SoundKind kind, const std::map<int, SoundCue>& loops);

 private:
  std::vector<SoundChannel*> channels() const;

  struct Private;
  std::unique_ptr<Private> p_;
  std::string numbered_ = "/sounds";
  int masterVolume_ = 100;
  bool enabled_ = true;
};

}  // namespace qn
