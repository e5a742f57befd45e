#pragma once

#include <deque>
#include <map>

#include "engine/system/sound.h"
#include "engine/system/sound_device.h"

namespace qn {

/// Short sounds, several at a time.
class EffectChannel final : public SoundChannel {
 public:
  explicit EffectChannel(SoundDevice& device) : device_(device) {}

  void setGain(double gain) override;
  void play(const std::string& file, double fade, double gain) override;
  void queue(const std::string& file, double fade) override;
  void stop(double fade) override;

  /// Frees what has ended, and plays what is queued once nothing plays.
  void proceed();

 private:
  void switched() override;
  /// A sound as it plays: it shares the decoded bytes and has a volume of its own.
  struct Voice {
    SoundDevice::Chunk sound;
    Mix_Chunk played;
    double gain;
  };
  struct Queued {
    std::string path;
    double fade;
  };
  void start(const std::string& path, double fade, double gain);

  SoundDevice& device_;
  double gain_ = 1;
  int stops_ = 0;     // what is still being decoded when it is stopped is never heard
  int decoding_ = 0;  // sounds that will begin soon
  std::map<int, std::unique_ptr<Voice>> voices_;  // by the mixer's number
  std::deque<Queued> queue_;
};

}  // namespace qn
