#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/class.h"

namespace qn {

enum class SoundKind {
  Music, Ambient, Effect, Spells, Item, Event, OwnBattles, OtherPlayers, Creature, Interface, Bot, Secondary
};

/// One of the kinds of sound, with a volume of its own.
class SoundChannel : public Object {
  OBJECT(SoundChannel)
 public:
  void setGain(double gain);  // 0 to 1
  void setEnabled(bool on);
  /// Once; cuts what a stop lets fade out. Fades are in seconds.
  void play(const std::string& file, double fade = 0, double gain = 1);
  /// After what plays now; music goes on from its beginning.
  void queue(const std::string& file, double fade = 0);
  void stop(double fade = 0);

 private:
  friend class Sound;
  SoundKind kind_{};
  double gain_ = 1;
  bool enabled_ = true;
};

/// Everything that can be heard. Without a device all of it does nothing.
class Sound : public Object {
  OBJECT(Sound)
 public:
  static Sound& the();
  Sound();
  ~Sound() override;

  /// None when there is no sound device.
  SoundChannel* channel(SoundKind kind);
  void loadAhead(const std::string& file);
  void stopAll();
  void setEnabled(bool on);
  std::vector<std::string> devices() const;
  void useDevice(const std::string& name);  // "(auto-select)" leaves the choice to the system
  /// Numbered sounds of the game's data, such as clicks (2774, 2785); absent ones are silent.
  void loadNumbered(const std::string& folder);
  void playNumbered(int number);

 private:
  struct Private;
  std::unique_ptr<Private> p_;
};

}  // namespace qn
