#pragma once

#include <deque>
#include <map>
#include <set>

#include "engine/system/sound.h"
#include "engine/system/sound_device.h"

namespace qn {

/// Short sounds, several at a time.
class EffectChannel final : public SoundChannel {
 public:
  explicit EffectChannel(SoundDevice& device) : device_(device) {}

  void play(const std::string& file, double fade, double gain) override { play(file, fade, SoundCue{gain}); }
  void play(const std::string& file, double fade, SoundCue cue);
  /// By their paths. They wait while the channel is off, and end with a stop.
  void setLoops(std::map<std::string, SoundCue> loops);
  double level() const;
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
    SoundCue cue;
    bool repeats;
  };
  struct Queued {
    std::string path;
    double fade;
  };
  void start(const std::string& path, double fade, SoundCue cue, bool repeats = false);
  void startLoops();
  void cut(double fade);

  SoundDevice& device_;
  // Counts stops, so that a sound that was still being decoded is not played.
  int stops_ = 0;
  int decoding_ = 0;                              // sounds that will begin soon
  std::map<int, std::unique_ptr<Voice>> voices_;  // by the mixer's number
  std::deque<Queued> queue_;
  std::map<std::string, SoundCue> loops_;
  std::set<std::string> begunLoops_;  // they play, are being decoded, or cannot be played
};

}  // namespace qn
