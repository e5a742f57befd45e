#pragma once

#include "modules/game_soundDebug/sound_looks.h"

namespace qn::game_soundDebug {

/// The meters, the playing sources, the sounding items and the latest events, each with its summary.
class MixView {
 public:
  explicit MixView(Widget& window);
  void update(const SoundSnapshot& snapshot);
  void clear();

 private:
  /// What a meter shows: the live values, smoothed over several updates.
  struct Levels {
    double value = 0, peak = 0, base = 0;
  };
  struct Reading {
    double activity, gain;
    bool isEnabled;
    std::string footer, meta;
  };
  void updateMeters(const SoundSnapshot& snapshot);
  void updateMeter(std::size_t index, const Reading& reading);
  void updateSources(const std::vector<SoundSnapshot::Source>& sources);
  void updateItems(const std::vector<SoundSnapshot::Anchor>& items);
  void updateEvents(const std::vector<SoundSnapshot::Burst>& events);

  Ref<Widget> header_, mixSummary_, sourceSummary_, itemSummary_, eventSummary_;
  Pool meters_, sources_, items_, events_;
  std::array<Levels, kMeters> levels_;
};

}  // namespace qn::game_soundDebug
