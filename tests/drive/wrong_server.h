#pragma once

#include "engine/base/value.h"

namespace qn {

/// A server that learns from all that the client hears, and says it again with wrong values, straight to the session:
///
///     server.kinds()      the names of all messages of the present version
///     server.overheard()  the names of those that the true server has said since the last call
///     server.say(name)
///
/// One that is telling prints each message before the client gets it. From now on the client cannot reach the web.
Value wrongServer(unsigned seed, bool isTelling);

}  // namespace qn
