#pragma once

#include <functional>
#include <string>

#include "engine/base/signal.h"
#include "engine/protocol/numbers.h"

// Who shows which of the server's text messages. One of a mode that nobody has registered for goes to the log.

namespace qn {

using MessageModeHandler = std::function<void(MessageMode mode, const std::string& text)>;

/// The handler gets each message of this mode, after those that came before it, until its owner ends or the slot is
/// disconnected.
Ref<Slot> registerMessageMode(Object* owner, MessageMode mode, MessageModeHandler handler);

namespace gamelib {

/// Hands the session's messages out for as long as the owner lives, and lets scripts register too.
void dispatchMessageModes(Object* owner);

}  // namespace gamelib
}  // namespace qn
