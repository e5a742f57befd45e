#pragma once

#include <string>
#include <vector>

#include "engine/protocol/records.h"
#include "engine/system/sound.h"

namespace qn {

/// All that sounds at one moment, for those who show it. Gains and levels run from 0 to 1, distances are in squares.
struct SoundSnapshot {
  struct Channel {
    SoundKind id{};
    std::string name;
    double gain = 1;
    bool enabled = true;
    double activity = 0;
    int activeSources = 0;
  };
  struct Pan {
    double x = 0;  // -1 is left, 1 right
  };
  struct Source {
    std::string name, kind;  // its file, and such as "music" or "protocol-main"
    SoundKind channelId{};
    std::string channelName = "Direct";
    double gain = 0;
    Pan position;
    bool looping = false, streaming = false;
  };
  /// An item of the map that has a sound of its own.
  struct Anchor {
    std::string fileName;
    int effectId = 0, itemId = 0, itemCount = 0;
    double distance = 0;
    Position position;
  };
  /// A sound with a place that the server has sent.
  struct Burst {
    std::string fileName;
    int soundEffectId = 0;
    double distance = 0, gain = 0;
    std::int64_t ageMs = 0;
    bool secondary = false;
    Position position;
  };
  static constexpr int kBurstMillis = 2500;  // so long one is listed

  bool audioEnabled = false;
  int masterVolume = 0;  // percent
  double masterActivity = 0;
  int totalSources = 0;
  std::vector<Channel> channels;
  std::vector<Source> sources;  // loudest first
  std::vector<Anchor> items;    // nearest first
  std::vector<Burst> events;    // newest first
};
DESCRIBE(SoundSnapshot::Channel, id, name, gain, enabled, activity, activeSources)
DESCRIBE(SoundSnapshot::Pan, x)
DESCRIBE(SoundSnapshot::Source, name, kind, channelId, channelName, gain, position, looping, streaming)
DESCRIBE(SoundSnapshot::Anchor, fileName, effectId, itemId, itemCount, distance, position)
DESCRIBE(SoundSnapshot::Burst, fileName, soundEffectId, distance, gain, ageMs, secondary, position)
DESCRIBE(SoundSnapshot, audioEnabled, masterVolume, masterActivity, totalSources, channels, sources, items, events)

/// What the mixer knows: all but items and events.
SoundSnapshot snapshotOf(Sound& sound);

}  // namespace qn
