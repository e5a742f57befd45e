#pragma once

#include "engine/protocol/messages/sounds.h"
#include "engine/system/sound.h"
#include "modules/client_options/option_defaults.h"

namespace qn::game_sounds {

constexpr int kItemEarshot = 7;  // squares

/// In squares, whatever the floors.
double distanceOf(const Position& from, const Position& listener);
/// -1 is left, 1 right; neither side is ever completely silent.
double panOf(const Position& from, const Position& listener);

struct Playback {
  SoundKind channel;
  double gain;  // on top of the channel's
};

/// How a player who stands there hears the server's sound; none when his options silence it, or it is too far away.
std::optional<Playback> playbackOf(const event::SoundEffect& effect, const Position& listener,
                                   const SoundOptions& options);

}  // namespace qn::game_sounds
