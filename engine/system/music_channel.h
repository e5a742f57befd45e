#pragma once

#include <deque>
#include <optional>

#include "engine/system/sound.h"
#include "engine/system/sound_device.h"

namespace qn {

/// Long pieces, one at a time.
class MusicChannel final : public SoundChannel {
 public:
  explicit MusicChannel(SoundDevice& device) : device_(device) {}

  void play(const std::string& file, double fade, double gain) override;
  void queue(const std::string& file, double fade) override;
  void stop(double fade) override;
  std::vector<Playing> playing() const override;

  /// Goes on when a piece has ended, and when the device is ready or about to go.
  void proceed();

 private:
  void apply() override;

  struct Piece {
    std::string path;
    double fade = 0, gain = 1;
    bool repeats = false;
  };
  void halt();
  void begin(const SoundDevice::Music& music);

  SoundDevice& device_;
  std::optional<Piece> piece_;  // what plays, or is being read
  std::deque<Piece> queue_;
  SoundDevice::Music music_;
  int readings_ = 0;  // counts the loads; only the latest one is played
  bool isReading_ = false;
};

}  // namespace qn
