#pragma once

#include "engine/base/signal.h"
#include "engine/protocol/records.h"

namespace qn {

/// Whoever asks the server to open a container: the player, the bot, a script. It says which item, and where it lies.
inline Signal<"container asked for", const ThingRef&>& containerAsked() {
  static Signal<"container asked for", const ThingRef&> signal;
  return signal;
}

}  // namespace qn
