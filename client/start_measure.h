#pragma once

#include "client/client.h"

namespace qn {

/// Starts the client off screen until its login window is painted, prints beside their limits how much work that was and
/// how much memory it needs, and ends. The time of the graphics driver is left out: where there is no graphics card, that
/// is a whole compiler.
int measureStart(Launch launch);

}  // namespace qn
