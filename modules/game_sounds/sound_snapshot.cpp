/*
 * Copies the mixer's state into plain data that can be shown. snapshotOf walks the channels by
 * number, adds one entry for each and one for each source playing on it, then sorts the sources by
 * loudness.
 */
#include "modules/game_sounds/sound_snapshot.h"

namespace qn {

namespace {

// Indexed by the number of the SoundKind, so the order must follow that enum. A name short would
// leave a null pointer, from which no string can be made.
constexpr const char* kChannelNames[kSoundKinds] = {"Music", "Ambient", "Effect",   "Spells", "Item", "Event",
                                                    "Own",   "Others",  "Creature", "UI",     "Bot",  "Secondary"};

const char* kindText(SoundKind channel, SoundRole role) {
  switch (role) {
    case SoundRole::Item:
      return "item-ambient";
    case SoundRole::Server:
      return "protocol-main";
    case SoundRole::ServerSecondary:
      return "protocol-secondary";
    case SoundRole::Interface:
      return "ui";
    case SoundRole::Plain:
      break;
  }
  // Plain sources get here; their channel has to describe them.
  return channel == SoundKind::Music ? "music" : channel == SoundKind::Ambient ? "ambient" : "channel";
}

}  // namespace

SoundSnapshot snapshotOf(Sound& sound) {
  // Fills the first three fields in the order of their declaration.
  SoundSnapshot snapshot{sound.isEnabled(), sound.masterVolume(), sound.level()};
  for (std::size_t i = 0; i < kSoundKinds; ++i) {
    const auto kind = static_cast<SoundKind>(i);
    const SoundChannel& channel = *sound.channel(kind);
    const auto playing = channel.playing();
    snapshot.channels.push_back({kind, kChannelNames[i], channel.gain(), channel.isEnabled(), sound.level(kind),
                                 static_cast<int>(playing.size())});
    // The listed gain is the source's times the channel's: 0.5 on a channel at 0.4 shows as 0.2.
    for (const SoundChannel::Playing& source : playing)
      snapshot.sources.push_back({source.file, kindText(kind, source.role), kind, kChannelNames[i],
                                  source.gain * channel.gain(), SoundSnapshot::Pan{source.pan}, source.repeats,
                                  kind == SoundKind::Music});
  }
  // Stable, so equally loud sources stay in channel order.
  std::ranges::stable_sort(snapshot.sources, std::greater(), &SoundSnapshot::Source::gain);
  snapshot.totalSources = static_cast<int>(snapshot.sources.size());
  return snapshot;
}

}  // namespace qn
