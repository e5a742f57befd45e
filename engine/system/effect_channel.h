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

  void play(const std::string& file, double fade, double gain) override;
  void queue(const std::string& file, double fade) override;
  void stop(double fade) override;
  std::vector<Playing> playing() const override;

  /// Frees what has ended, and plays what is queued once nothing plays.
  void proceed();

 private:
  void apply() override;

  /// A sound as it plays: it shares the decoded bytes and has a volume of its own.
  struct Voice {
    SoundDevice::Chunk sound;
    Mix_Chunk played;
    std::string path;
    double gain;
  };
  struct Queued {
    std::string path;
    double fade;
  };
  void start(const std::string& path, double fade, double gain);

  SoundDevice& device_;
  int stops_ = 0;                                 // what is still being decoded when it is stopped is never heard
  int decoding_ = 0;                              // sounds that will begin soon
  std::map<int, std::unique_ptr<Voice>> voices_;  // by the mixer's number
  std::deque<Queued> queue_;
};

}  // namespace qn
